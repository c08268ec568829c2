/*
 * Types text and presses key chords into whatever has keyboard focus, and words the outcome as an
 * instruction the brain can act on. Both tools first ask the frame whether the file manager stands
 * in the way, then do their work in a callback that the frame runs. Inside it the order matters:
 * focus is read, the turn is checked for a stop, and then the keys go out. What focus says decides
 * whether text may be shown, where it is said to land, and whether a key press needs consent. The
 * only state kept between calls is the count of repeated texts.
 */
import { isDeepStrictEqual } from 'node:util';
import { errorMessage } from '@common/errors';
import { redactSecrets } from '@common/redactSecrets';
import { cutTo, truncate } from '@common/text';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { activatesFocus, outwardKeyPressOf } from '@main/screen/consent/outwardActions';
import { pressKeyChord, typeText } from '@main/screen/input/keyboard';
import { chordIncludes, isModifier } from '@main/screen/input/keyNames';
import { readFocusedElement } from '@main/screen/probes/frontApp';
import type { FocusedElement } from '@main/screen/probes/probeRecords';
import { desktop } from '@platform/desktop';
import type { ActingFrame } from './actingFrame';
import { type Action, targetChangedMessage } from './action';
import { RepeatCounter } from './repeatCounter';

const pageTreeSettleMs = 900;
/**
 * A copy is compared with the clipboard only after this pause, as the app in front writes the
 * clipboard in its own time after the keys arrive.
 */
const clipboardSettleMs = 150;
const summarizedTextLength = 40;
const clipboardPreviewLength = 160;

export class KeyboardTools {
  /**
   * Lives as long as the instance, and only strictly equal texts count as a repeat: one changed
   * letter starts a count of its own.
   */
  private readonly recentTyping = new RepeatCounter<string>((first, second) => first === second);

  constructor(private readonly frame: ActingFrame) {}

  /**
   * What goes into a secure field stays off the card, out of memory and out of the turn's report. Text that was not
   * typed is kept nowhere either: it may have been meant for a secure field that a click never reached.
   */
  async typeText({ text }: ToolInput<'type_text'>): Promise<ToolResult> {
    // The summary depends on a focus read that must come first, so the action is started here and
    // handed to carryOut, while pressKeys knows its summary at once and uses runAction.
    const action = this.frame.startAction();
    const refusal = this.frame.fileManagerRefusal();
    if (refusal) return { ...refusal, isInputSecret: true };

    let isInputSecret = (await readFocusedElement())?.isSecure ?? false;
    const result = await this.frame.carryOut(action, typingSummary(text, isInputSecret), async () => {
      // The focus may have moved while the card was up, or as Pavu's own windows stepped aside.
      const focused = await settledFocus(action);
      // This can turn true but not back to false: text meant for a secure field stays hidden even
      // when focus has since moved to a plain one.
      isInputSecret ||= focused?.isSecure ?? false;
      action.turn.throwIfStopped();
      // Throws when focus is on something that takes no text, and does so before the action is
      // recorded or the text counted.
      const destination = destinationOrError(focused);
      action.record(typingSummary(text, isInputSecret));
      // Counted before the typing, so an attempt that the keyboard driver refuses adds to the
      // count too.
      const count = this.recentTyping.count(text);
      await typeOrExplain(text);
      return `Typed ${text.length} characters into ${destination}.${repeatedTypingHint(count)}`;
    });
    return { ...result, isInputSecret: isInputSecret || result.isError === true };
  }

  async pressKeys({ keys, sends_to: sendsTo }: ToolInput<'press_keys'>): Promise<ToolResult> {
    const refusal = this.frame.fileManagerRefusal();
    if (refusal) return refusal;

    return this.frame.runAction(`Press ${keys.join(' + ')}`, async (action) => {
      const chord = keys.join('+');
      // Cutting is handled as copying, since both are judged by what the clipboard holds
      // afterwards.
      const isCopy = chordIncludes(keys, 'cmd', 'command') && chordIncludes(keys, 'c', 'x');
      refuseSequence(keys);
      // Focus is read only where something depends on it: the secrecy of a copy, what an
      // activating key would press, or a named recipient. A recipient of blanks does not count.
      // Otherwise null is passed on.
      const focused = isCopy || activatesFocus(keys) || sendsTo?.trim() ? await readFocusedElement() : null;
      const label = outwardKeyPressOf(keys, focused, sendsTo);
      if (label) {
        const { wasAsked } = await action.confirmOutwardOnScreen({
          app: focused?.appName ?? null,
          label,
          sendsTo,
          focused,
        });
        // The user agreed to what was focused when the card went up. Any difference in the record,
        // such as another field or an edited value, means that the yes no longer fits, so no key
        // is pressed.
        if (wasAsked && !isDeepStrictEqual(await readFocusedElement(), focused)) throw new Error(targetChangedMessage);
      }

      // Read after the card is answered, so that something the user copied while it was up is not
      // mistaken for the result of this chord.
      const before = isCopy ? await clipboardText() : '';
      action.turn.throwIfStopped();
      await pressKeyChord(keys);
      if (!isCopy) return `Pressed ${chord}.`;
      await action.pause(clipboardSettleMs);
      return describeCopy(chord, before, await clipboardText(), focused?.isSecure ?? false);
    });
  }
}

/** Keys go down in order: tab+enter would reach a control that nobody has looked at, and space+enter press one twice. */
function refuseSequence(keys: string[]): void {
  // With tab+enter two keys are left once modifiers are dropped, so it is refused; cmd+enter
  // leaves one and passes. A chord that activates nothing passes whatever its length.
  if (!activatesFocus(keys) || keys.filter((key) => !isModifier(key)).length === 1) return;
  throw new Error(
    'Nothing was pressed: one call is one chord. Press each key in a call of its own, with its modifiers.',
  );
}

async function typeOrExplain(text: string): Promise<void> {
  try {
    await typeText(text);
  } catch (error) {
    const reason = errorMessage(error);
    console.warn(`⌨️ Typing failed: ${reason}`);
    throw new Error(
      `Nothing was typed: the keyboard driver refused (${reason}). Don't retype it changed (lowercase, no punctuation): tell the user in a sentence that typing isn't working on this computer.`,
    );
  }
}

function repeatedTypingHint(typingCount: number): string {
  if (typingCount < 2) return '';
  return ` You've typed this same text ${typingCount} times now. If it didn't show up before, don't type it again: stop and tell the user in a sentence what's stuck.`;
}

function typingSummary(text: string, isSecret: boolean): string {
  if (isSecret) return 'Type into a secure field';
  // Secrets are redacted before the cut, as one that straddles the 40th character might not be
  // recognised from its first half. The ellipsis goes by the redacted length too: 41 characters
  // get one, 40 do not.
  const shown = redactSecrets(text);
  return `Type "${cutTo(shown, summarizedTextLength)}${shown.length > summarizedTextLength ? '…' : ''}"`;
}

/** A page whose accessibility tree is still being built names no focused element at first. */
async function settledFocus(action: Action): Promise<FocusedElement | null> {
  const focused = await readFocusedElement();
  // Only a record with neither an editable field nor a role is worth the wait. The second reading
  // is returned whatever it says, so this delays typing once at most.
  if (!focused || focused.isEditable || focused.role) return focused;
  await action.pause(pageTreeSettleMs);
  return readFocusedElement();
}

/** Typing is refused only where it is known to go astray: many apps do not say what has focus. */
function destinationOrError(focused: FocusedElement | null): string {
  if (!focused) return 'the focused field';
  const { appName, role, isEditable } = focused;
  if (isEditable) return `the focused ${role ?? 'field'} in ${appName}`;
  // A known role that is not editable is the one case that stops the typing; a button in focus
  // would take the characters as key presses.
  if (role) {
    console.log(`⌨️ Didn't type: focus is on ${role} in ${appName}, not a text field`);
    throw new Error(
      `Nothing was typed: no text field has keyboard focus in ${appName} (focus is on ${role}). Click the field first and check with look_at_screen; if it still doesn't take focus, tell the user.`,
    );
  }
  console.log(`⌨️ Typing with focus unknown: ${appName} exposes no focused element`);
  return `${appName}, which didn't say what had focus: check with look_at_screen that it landed in the field`;
}

async function clipboardText(): Promise<string> {
  // A clipboard without text reads as an empty string, so the comparison before and after a copy
  // needs no null case.
  return (await desktop().clipboard.read()).text ?? '';
}

function describeCopy(chord: string, before: string, after: string, isFromSecureField: boolean): string {
  const preview = isFromSecureField ? 'text that is kept secret' : clipboardPreview(after);
  if (after && after !== before) return `Pressed ${chord}. The clipboard now holds: ${preview}`;
  // With an empty clipboard this is the empty string itself, so the sentence below closes up
  // without a gap.
  const held = after && ` (it still holds: ${preview})`;
  return `Pressed ${chord}, but the clipboard didn't change${held}: nothing was selected. Select first (cmd+a in a field, cmd+l for the address bar), then copy again.`;
}

function clipboardPreview(text: string): string {
  // Runs of whitespace, line breaks included, become one space, which keeps the preview on a
  // single line.
  return `"${truncate(text, clipboardPreviewLength).replace(/\s+/g, ' ')}"`;
}
