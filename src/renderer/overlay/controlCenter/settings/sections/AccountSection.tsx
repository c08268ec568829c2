/*
 * Shows whose account is in use and offers signing out or opening the account page on the web.
 * Nothing is edited here: both buttons send an action.
 */
import { Button } from '@renderer/shared/controls/Button';
import { ExternalIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { GlassCard } from '../../blocks/GlassCard';
import { SectionHeading } from '../../blocks/SectionHeading';
import type { SectionProps } from '../../viewProps';

/**
 * Exported so that the sidebar row and this section's eyebrow use the same text.
 */
export const accountLabel = 'Account';

export function AccountSection({ companionState }: SectionProps) {
  const { name, email } = companionState.account;
  // Uses || and not ??, so an empty name falls through as a missing one does. When the email
  // stands in for the name, the smaller email line is left out, as it needs both.
  const displayName = name || email || 'Pavu account';
  // Destructuring a string takes its first code point, so a leading emoji is not split in half.
  // The fixed last fallback means there is at least one character to take; CSS makes it upper
  // case.
  const [initial] = displayName;

  return (
    <>
      <SectionHeading
        eyebrow={accountLabel}
        title="Your Pavu account"
        subtitle="Your devices and your memory live with your account on Pavu's website."
      />
      <GlassCard className="p-6">
        <div className="flex items-center gap-4">
          <span
            aria-hidden
            className="grid size-12 shrink-0 place-items-center rounded-full bg-linear-to-br from-pavu-violet to-pavu-cyan font-semibold text-[19px] text-white uppercase shadow-pavu-glow"
          >
            {initial}
          </span>
          <div className="min-w-0 flex-1">
            <p className="truncate font-semibold text-[16px]">{displayName}</p>
            {name && email && <p className="truncate text-[13px] text-pavu-text-secondary">{email}</p>}
          </div>
          <Button variant="ghost" size="sm" onClick={() => sendAction({ type: 'signOut' })}>
            Sign out
          </Button>
        </div>
        <div className="mt-5 border-white/6 border-t pt-5">
          <Button variant="secondary" onClick={() => sendAction({ type: 'openWebPage', page: 'account' })}>
            Manage account <ExternalIcon />
          </Button>
        </div>
      </GlassCard>
    </>
  );
}
