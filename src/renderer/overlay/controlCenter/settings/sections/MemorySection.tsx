/*
 * Shows the memory switch, how much is stored and a button that opens the memory window.
 * Everything shown comes from the companion state, and changes leave as actions, so the switch and
 * the counts move when new state arrives.
 */
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';
import { GlassCard } from '../../blocks/GlassCard';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack, SettingCard } from '../../blocks/SettingCard';
import { Toggle } from '../../blocks/Toggle';
import type { SectionProps } from '../../viewProps';

/**
 * The reflecting note depends on isDreaming alone and sits between the counts and the button. The
 * button's automatic left margin keeps it at the right edge whether or not the note is there.
 */
export function MemorySection({ companionState: { isMemoryEnabled, memoryStats, isDreaming } }: SectionProps) {
  // Only the hint and the switch depend on this flag. The counts stay in view while memory is
  // paused.
  const hint = isMemoryEnabled
    ? 'Pavu learns from what you ask and recalls it next time.'
    : 'Paused: nothing new is remembered or recalled.';

  return (
    <>
      <SectionHeading
        eyebrow="Memory"
        title="What Pavu remembers"
        subtitle="Facts and moments from your conversations, so Pavu gets to know how you work."
      />
      <CardStack>
        <SettingCard title="Remember things" hint={hint}>
          <Toggle isOn={isMemoryEnabled} action={(enabled) => ({ type: 'setMemoryEnabled', enabled })} />
        </SettingCard>
        <GlassCard className="flex items-center gap-9 px-6 py-5">
          <Count count={memoryStats.factCount} caption="facts" />
          <Count count={memoryStats.episodeCount} caption="moments" />
          {isDreaming && (
            <span role="status" className="text-[12px] text-pavu-lilac motion-safe:animate-pulse">
              Reflecting…
            </span>
          )}
          <Button variant="secondary" className="ml-auto" onClick={() => sendAction({ type: 'openMemoryWindow' })}>
            Open Memory
          </Button>
        </GlassCard>
      </CardStack>
    </>
  );
}

/**
 * Groups digits by the runtime's locale, so 12345 reads 12,345 in US English. Digits of equal
 * width keep the number from jittering as it changes.
 */
function Count({ count, caption }: { count: number; caption: string }) {
  return (
    <p className="text-[12px] text-pavu-text-secondary">
      <span className="block font-semibold text-[30px] text-pavu-text-primary tabular-nums leading-9 tracking-tight">
        {count.toLocaleString()}
      </span>
      {caption}
    </p>
  );
}
