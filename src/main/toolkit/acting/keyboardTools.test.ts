/*
 * Drives `type_text` and `press_keys` through a toolkit built on fakes, and checks what reaches
 * the keyboard driver, the consent cards, the tool record and the brain.
 * `inspector.focusedElement` decides what has the focus, and the `allow` or `decline` given to
 * `run` answers the card. A value mocked once, followed by a lasting one, moves the focus between
 * two looks within a single run.
 */
import { toolkitUnderTest } from '@dev/testing/underTest/toolkitUnderTest';
import type { InspectedElement } from '@platform/api/displays';
import { expect, it, vi } from 'vitest';

/**
 * An editable, non-secure field holding "draft", so a test spells out only what differs. That
 * value is also what turns up as the message on a card.
 */
function field(label: string, overrides: Partial<InspectedElement> = {}): InspectedElement {
  const frame = { x: 0, y: 0, width: 100, height: 20 };
  return { role: 'Edit', label, frame, value: 'draft', isEditable: true, isSecure: false, ...overrides };
}

it('types into the focused field, and notices the same text again only for a while', async () => {
  const { fake, inspector, host, run } = toolkitUnderTest({ os: 'darwin' });
  inspector.focusedElement.mockResolvedValue(field('Subject'));
  // One character more than the record keeps: the driver must get all 41, while the recorded
  // summary stops at 40 and an ellipsis.
  const text = 'a'.repeat(41);
  expect((await run('type_text', { text })).text).toBe('Typed 41 characters into the focused Edit in Mail.');
  expect(fake.synthesis.type).toHaveBeenCalledWith(text);
  expect(host.recordToolUse).toHaveBeenCalledWith(`Type "${'a'.repeat(40)}…"`);
  expect((await run('type_text', { text })).text).toContain('this same text 2 times now');
  // Far enough on for the earlier typing to be forgotten, so the same text no longer counts as a
  // repeat.
  vi.advanceTimersByTime(91_000);
  expect((await run('type_text', { text })).text).not.toContain('times now');
});

it('types nothing onto a button or after Escape, and says so when the driver refuses', async () => {
  const { fake, gate, inspector, host, run } = toolkitUnderTest({ os: 'darwin' });
  fake.synthesis.type.mockRejectedValueOnce(new Error('no access'));
  expect((await run('type_text', { text: 'hi' })).text).toContain('the keyboard driver refused (no access)');
  inspector.focusedElement.mockResolvedValue(field('Save', { role: 'Button', isEditable: false }));
  expect((await run('type_text', { text: 'hi' })).text).toContain(
    'no text field has keyboard focus in Mail (focus is on Button)',
  );
  inspector.focusedElement.mockResolvedValue(field('Subject'));
  // The stop arrives while the overlays step aside, after any consent was given, so only a check
  // made after that wait can keep the text from the driver.
  host.prepareForSyntheticInput.mockImplementation(async () => gate.stopCurrentTurn());
  expect((await run('type_text', { text: 'hi' })).text).toContain('The user stopped Pavu.');
  // The one call is the refused first attempt; neither the button nor the stopped turn got as far
  // as the driver.
  expect(fake.synthesis.type).toHaveBeenCalledOnce();
});

// A field counts as secret either by its secure flag, even without a label, or by its label alone.
it.each([field('', { isSecure: true }), field('API key')])(
  'keeps what is typed into or read from %o to itself',
  async (secret) => {
    const { fake, inspector, host, cards, run, allow } = toolkitUnderTest({
      os: 'darwin',
      shouldAskBeforeActing: true,
    });
    const log = vi.spyOn(console, 'log');
    inspector.focusedElement.mockResolvedValue({ ...secret, value: 'hunter2' });
    const typed = await run('type_text', { text: 'hunter2' }, allow);
    const sent = await run('press_keys', { keys: ['cmd', 'enter'] }, allow);
    // Makes cmd+c put the field's value on the clipboard, so the report on a copy gets its chance
    // to leak it.
    fake.synthesis.pressKeys.mockImplementation(() => fake.clipboard.write({ text: 'hunter2' }));
    const copied = await run('press_keys', { keys: ['cmd', 'c'] });

    expect(fake.synthesis.type).toHaveBeenCalledWith('hunter2');
    expect(typed.isInputSecret).toBe(true);
    expect(cards).toHaveLength(2);
    // Searches results, cards, records and console lines as one string, so the secret showing up
    // in any of them fails the test.
    expect(JSON.stringify([typed, sent, copied, cards, host.recordToolUse.mock.calls, log.mock.calls])).not.toContain(
      'hunter2',
    );
  },
);

it('keeps the secret when the field takes the focus only after the first look', async () => {
  const { inspector, host, run } = toolkitUnderTest();
  // The first look finds no focus and later ones find the password field, so secrecy cannot be
  // settled by the first look alone.
  inspector.focusedElement.mockResolvedValueOnce(null).mockResolvedValue(field('Password'));
  expect((await run('type_text', { text: 'hunter2' })).isInputSecret).toBe(true);
  expect(host.recordToolUse.mock.calls).toEqual([['Type into a secure field']]);
});

it('keeps text out of the report when the click on its field was refused', async () => {
  const { run, decline } = toolkitUnderTest({ shouldAskBeforeActing: true });
  // The declined click never moves the focus, yet its description still marks the text typed next
  // as secret.
  await run('click', { x: 1, y: 1, target_description: 'the password field' }, decline);
  expect(await run('type_text', { text: 'hunter2' })).toMatchObject({ isError: true, isInputSecret: true });
});

it('keeps text out of the moment when the click missed its field', async () => {
  const { inspector, host, run } = toolkitUnderTest();
  // The text was perhaps meant for a password field, and a button in focus cannot rule that out,
  // so it is withheld and nothing is recorded.
  inspector.focusedElement.mockResolvedValue(field('Sign in', { role: 'Button', isEditable: false }));
  expect(await run('type_text', { text: 'hunter2' })).toMatchObject({ isError: true, isInputSecret: true });
  expect(host.recordToolUse).not.toHaveBeenCalled();
});

it('asks before Enter goes down in a composer', async () => {
  const { fake, inspector, cards, run, allow, decline } = toolkitUnderTest();
  inspector.focusedElement.mockResolvedValue(field('Message'));
  expect((await run('press_keys', { keys: ['Enter'] }, decline)).isError).toBe(true);
  // `to` is null because the label "Message" names nobody, and the message is the field's own
  // value.
  expect(cards).toMatchObject([{ summary: 'Mail · Send (Enter)', details: { to: null, message: 'draft' } }]);
  expect(fake.synthesis.pressKeys).not.toHaveBeenCalled();
  expect(await run('press_keys', { keys: ['Enter'] }, allow)).toEqual({ text: 'Pressed Enter.' });
});

const button = (label: string) => field(label, { role: 'Button', isEditable: false, value: null });

// The last column is the card's summary, or null where no card may appear. Enter asks on a Send
// button or in a message field, and cmd+enter even with the focus unknown. A recipient in
// `sends_to` is enough by itself, but a blank one counts as none. Space presses a button but only
// types a blank in a text field, and cmd+space presses nothing in the app.
it.each([
  [{ keys: ['enter'] }, button('Send'), 'Mail · Send (enter)'],
  [{ keys: ['Space'] }, button('Delete'), 'Mail · Delete (Space)'],
  [{ keys: ['enter'] }, field('Message to general'), 'Mail · Send (enter)'],
  [{ keys: ['cmd', 'enter'] }, null, 'The app in front · Send (cmd+enter)'],
  [{ keys: ['enter'], sends_to: 'Sam' }, null, 'The app in front · Send (enter)'],
  [{ keys: ['alt', 's'], sends_to: 'Sam' }, field('Body'), 'Mail · Press alt+s'],
  [{ keys: ['enter'], sends_to: ' ' }, field('Search'), null],
  [{ keys: ['enter'] }, null, null],
  [{ keys: ['enter'] }, button('Save'), null],
  [{ keys: ['space'] }, field('Send a message'), null],
  [{ keys: ['cmd', 'space'] }, button('Send'), null],
])('%j with the focus on %j asks %j', async (input, focused, summary) => {
  const { fake, inspector, cards, run, decline } = toolkitUnderTest();
  inspector.focusedElement.mockResolvedValue(focused);
  await run('press_keys', input, decline);
  expect(cards.map((card) => card.summary)).toEqual(summary ? [summary] : []);
  // Every card here is declined, so the keys go down exactly when no card was shown.
  expect(fake.synthesis.pressKeys).toHaveBeenCalledTimes(summary ? 0 : 1);
});

// Tab or F6 could move the focus before Enter lands, so Enter would press something other than the
// Delete button that was checked. Shift and Option do not move it, and that chord goes through.
it.each([
  ['tab+enter', 0],
  ['f6+enter', 0],
  ['space+enter', 0],
  ['enter+return', 0],
  ['Shift+Option+Enter', 1],
])('lets no other key of a chord ride on the check of its Enter: %s', async (chord, pressCount) => {
  const { fake, inspector, run, allow } = toolkitUnderTest();
  inspector.focusedElement.mockResolvedValue(button('Delete'));
  const { text } = await run('press_keys', { keys: chord.split('+') }, allow);
  expect(text).toContain(pressCount ? 'Pressed' : 'Nothing was pressed');
  expect(fake.synthesis.pressKeys).toHaveBeenCalledTimes(pressCount);
});

it('asks again for a second press of the same keys', async () => {
  const { inspector, cards, run, allow } = toolkitUnderTest();
  inspector.focusedElement.mockResolvedValue(button('Delete'));
  await run('press_keys', { keys: ['enter'] }, allow);
  await run('press_keys', { keys: ['enter'] }, allow);
  // Consent covers one press: the same keys on the same button need a second card.
  expect(cards).toHaveLength(2);
});

it.each([field('Message', { value: 'another draft' }), field('Message to Kim'), null])(
  'presses nothing when the focus is on %j after the card',
  async (later) => {
    const { fake, inspector, run, allow } = toolkitUnderTest();
    // The card is shown for "Message" holding "draft". After it is allowed, the next look finds
    // another text, another label or no focus at all, and each must cancel the press.
    inspector.focusedElement.mockResolvedValueOnce(field('Message')).mockResolvedValue(later);
    expect((await run('press_keys', { keys: ['enter'] }, allow)).text).toContain('Nothing was pressed');
    expect(fake.synthesis.pressKeys).not.toHaveBeenCalled();
  },
);

it('tells the brain what a copy brought', async () => {
  const { fake, run } = toolkitUnderTest();
  const copy = async (...keys: string[]) => (await run('press_keys', { keys })).text;
  // The fake driver leaves the clipboard alone unless told otherwise, which is how a copy with
  // nothing selected looks.
  expect(await copy('cmd', 'c')).toContain("the clipboard didn't change: nothing was selected.");
  // Holds for one press only, so the next cmd+c changes nothing and must report the old content.
  // The line break and space in the text come back as a single space.
  fake.synthesis.pressKeys.mockImplementationOnce(() => fake.clipboard.write({ text: 'two\n lines' }));
  expect(await copy('cmd', 'x')).toBe('Pressed cmd+x. The clipboard now holds: "two lines"');
  expect(await copy('cmd', 'c')).toContain('(it still holds: "two lines")');
  // Here ctrl+c is not treated as a copy, so the report says nothing about the clipboard.
  expect(await copy('ctrl', 'c')).toBe('Pressed ctrl+c.');
});
