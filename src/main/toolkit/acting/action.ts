import { displayKeyFor } from '@common/geometry/displayKey';
import { type GlobalPoint, type GlobalRect, globalToDisplay } from '@common/geometry/spaces';
import { redactedExcerpt } from '@common/redactSecrets';
import { cutTo } from '@common/text';
import type { Allowance, TurnConsent } from '@main/screen/consent/turnConsent';
import type { FocusedElement } from '@main/screen/probes/probeRecords';
import { sleep } from '@main/shell/timing';
import type { ScreenToolHost } from '../toolkitHost';

const actionTelegraphMs = 320;
const shownMessageLength = 600;
const loggedMessageLength = 60;

export const targetChangedMessage =
  "Nothing was pressed: the screen changed while the user was being asked, so this is no longer what they allowed. Call look_at_screen, and try again only if it's still what they asked for.";

interface SendOnScreen {
  app: string | null;
  /** What does the sending, such as the name of a button. */
  label: string;
  sendsTo: string | undefined;
  focused: FocusedElement | null;
}

/** One action under way, bound to the turn that asked for it. */
export class Action {
  readonly turn: TurnConsent;

  constructor(
    private readonly host: ScreenToolHost,
    readonly frontmostAppAtTurnStart: string | null,
  ) {
    this.turn = host.actionGate.currentTurn;
  }

  record(summary: string): void {
    this.host.recordToolUse(summary);
  }

  /** Waits, and goes no further when the user has stopped Pavu meanwhile. */
  async pause(durationMs: number): Promise<void> {
    await sleep(durationMs);
    this.turn.throwIfStopped();
  }

  /** Shows the spot on the orb first, which leaves the user a moment to press Escape. */
  async telegraph(actionKind: 'click' | 'scroll', point: GlobalPoint, displayBounds: GlobalRect): Promise<void> {
    this.turn.throwIfStopped();
    this.host.emitOverlayEvent({
      type: 'telegraphAction',
      displayKey: displayKeyFor(displayBounds),
      ...globalToDisplay(point, displayBounds),
      actionKind,
    });
    await this.pause(actionTelegraphMs);
  }

  /** The card shows the message as it stands in the field, not as the brain believes it typed it. */
  async confirmOutwardOnScreen({ app, label, sendsTo, focused }: SendOnScreen): Promise<Allowance> {
    const summary = `${app || 'The app in front'} · ${label}`;
    const to = sendsTo?.trim() || null;
    const draft = focused?.isEditable && !focused.isSecure ? (focused.value?.trim() ?? '') : '';
    const recipient = to ? ` → ${to}` : '';
    const excerpt = draft && ` "${redactedExcerpt(draft, loggedMessageLength)}"`;
    console.log(`📮 Outward on screen: ${summary}${recipient}${excerpt}`);

    const details = { app: focused?.appName ?? null, to, message: cutTo(draft, shownMessageLength) || null };
    return this.turn.confirmOutward({ summary, details, content: draft });
  }
}
