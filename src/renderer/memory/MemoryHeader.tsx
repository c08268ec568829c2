/*
 * Draws the top of the memory window with its title and two controls, one to start reflecting and
 * one to switch remembering on or off. Neither control keeps state of its own: both read the
 * shared companion state and send an action, so their look changes when that state does and not at
 * the click.
 */
import { canDream } from '@common/memory/canDream';
import { useCompanionState } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { RefreshIcon, SparkleIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { SwitchPill } from './SwitchPill';

/** The space above it is for the system's window buttons. */
export function MemoryHeader() {
  return (
    <header className="window-drag flex shrink-0 items-center gap-2 px-6 pt-11 pb-3">
      <div className="mr-auto max-w-sm pr-4">
        <h1 className="text-[24px] font-semibold tracking-tight">Memory</h1>
        <p className="mt-0.5 text-[12.5px] leading-snug text-pavu-text-secondary">
          What Pavu knows about you. It only ever goes to the brain you chose, and only what's relevant.
        </p>
      </div>
      <ReflectButton />
      <RememberingSwitch />
    </header>
  );
}

function ReflectButton() {
  const isDreaming = useCompanionState((state) => state.isDreaming);
  // Whether the button can be pressed rests on canDream alone; isDreaming merely picks the icon
  // and the label.
  const isEnabled = useCompanionState(canDream);
  return (
    <Button variant="secondary" size="sm" disabled={!isEnabled} onClick={() => sendAction({ type: 'dreamNow' })}>
      {isDreaming ? (
        <RefreshIcon className="motion-safe:animate-spin" />
      ) : (
        <SparkleIcon size={12} className="text-pavu-lilac" />
      )}
      {isDreaming ? 'Reflecting…' : 'Reflect now'}
    </Button>
  );
}

function RememberingSwitch() {
  // A state without this value counts as off, so the pill then reads 'Paused'. The default also
  // keeps isOn a boolean, as SwitchPill requires.
  const isOn = useCompanionState((state) => state.isMemoryEnabled) ?? false;
  return (
    <SwitchPill isOn={isOn} onChange={(enabled) => sendAction({ type: 'setMemoryEnabled', enabled })}>
      <span className={clsx('size-1.5 rounded-full', isOn ? 'bg-pavu-success' : 'bg-pavu-amber')} />
      {isOn ? 'Remembering' : 'Paused'}
    </SwitchPill>
  );
}
