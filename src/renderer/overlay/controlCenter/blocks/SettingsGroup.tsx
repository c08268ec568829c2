/*
 * Puts a caption, a stack of cards and an optional note into one section, which assistive
 * technology announces by the same label that is drawn.
 */
import type { ReactNode } from 'react';
import { GroupLabel } from './labels';
import { CardStack } from './SettingCard';

export function SettingsGroup({ label, note, children }: { label: string; note?: string; children: ReactNode }) {
  return (
    <section aria-label={label}>
      <GroupLabel>{label}</GroupLabel>
      <CardStack>{children}</CardStack>
      {note && <p className="mt-2.5 text-pretty text-[12px] text-pavu-text-tertiary leading-[18px]">{note}</p>}
    </section>
  );
}
