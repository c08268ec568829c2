/*
 * Follows a click from the coordinates the brain gives to the sentence it gets back. The first
 * group checks where the pointer ends up, the second when a card is shown and what a yes or no
 * covers, and the third how a click that did nothing, fell short or worked is reported. Most tests
 * set what the fake inspector finds under the pointer and then read the recorded pointer, clicks
 * and cards. On the main display one picture pixel is two screen points, so (105, 105) means (210,
 * 210) on screen.
 */
import { writeFileSync } from 'node:fs';
import { plainImage } from '@dev/testing/fakes/fakeImages';
import { toolkitUnderTest } from '@dev/testing/underTest/toolkitUnderTest';
import { describe, expect, it } from 'vitest';

/**
 * Spans 200 to 230 across and 200 to 220 down, so its centre is (215, 210), the landing point that
 * the cases below look for.
 */
const element = { frame: { x: 200, y: 200, width: 30, height: 20 }, value: null, isEditable: false, isSecure: false };
const button = (label: string) => ({ ...element, role: 'Button', label });

describe('where a click lands', () => {
  // On screen 3 the offset is -500 across and -100 down: x 30 becomes -470, while x 900 would
  // become 400 and is held at -1, short of the next display. For the button, (125, 105) becomes
  // (250, 210), 20 points past its right edge, and is drawn to the centre; (130, 105) becomes
  // (260, 210), 30 points past, and stays.
  it.each([
    ['scaled', { x: 30, y: 40 }, { x: 60, y: 80 }],
    ['on a display at negative coordinates', { x: 30, y: 40, screen: 3 }, { x: -470, y: -60 }],
    ['short of the next display', { x: 900, y: 200, screen: 3 }, { x: -1, y: 100 }],
    ['on the centre of a button whose corner was aimed at', { x: 100, y: 100 }, { x: 215, y: 210 }],
    ["on a near button's centre", { x: 125, y: 105 }, { x: 215, y: 210 }],
    ['beside a button too far off', { x: 130, y: 105 }, { x: 260, y: 210 }],
  ])('%s', async (_, input, landing) => {
    const { fake, inspector, run } = toolkitUnderTest();
    inspector.elementAt.mockResolvedValue(button('Save'));
    await run('click', input);
    expect(fake.pointer).toEqual(landing);
    expect(fake.synthesis.click.mock.calls).toEqual([['left', false]]);
  });

  // The place along a slider or a row carries meaning, so the centre at x 200 must not replace the
  // x 2 that was asked for. The tall field has its centre at y 1500, where there is no screen to
  // click.
  it.each([
    ['a slider', { role: 'Slider', frame: { x: 0, y: 70, width: 400, height: 20 } }],
    ['a row', { role: 'ListItem', frame: { x: 0, y: 70, width: 400, height: 20 } }],
    ['a field whose centre is off the display', { role: 'Edit', frame: { x: 0, y: 0, width: 400, height: 3000 } }],
  ])('where it was asked for on %s', async (_, control) => {
    const { fake, inspector, run } = toolkitUnderTest();
    inspector.elementAt.mockResolvedValue({ ...element, ...control, label: 'Volume' });
    await run('click', { x: 1, y: 40 });
    expect(fake.pointer).toEqual({ x: 2, y: 80 });
  });

  it('where it was asked for well inside a button, after a single look', async () => {
    const { fake, inspector, run } = toolkitUnderTest();
    inspector.elementAt.mockResolvedValue(button('Save'));
    // Lands on (206, 208), 6 points in from the left edge and 8 from the top. That is far enough
    // inside to click as asked, so the centre needs no look of its own.
    await run('click', { x: 103, y: 104 });
    expect(fake.pointer).toEqual({ x: 206, y: 208 });
    expect(inspector.elementAt).toHaveBeenCalledOnce();
  });

  // What lies at the centre of a control may be something else, such as a Delete button inside a
  // row, so the centre has to be looked at before the pointer is moved there.
  it.each([button('Delete'), button('Share'), null])('not on a centre where %j lies', async (atCenter) => {
    const { fake, inspector, cards, run } = toolkitUnderTest();
    const row = { ...button('report.pdf'), role: 'Hyperlink', frame: { x: 15, y: 200, width: 400, height: 20 } };
    // The row's centre is x 215, and only there does the fake inspector find the other control.
    inspector.elementAt.mockImplementation(async ({ x }) => (x === 215 ? atCenter : row));
    // Becomes (16, 210), one point inside the row's left edge, which is close enough to the edge
    // for the centre to be considered.
    await run('click', { x: 8, y: 105 });
    expect(fake.pointer).toEqual({ x: 16, y: 210 });
    // No card appears, as consent goes by the row that is clicked and not by the Delete or Share
    // at its centre.
    expect(cards).toEqual([]);
  });
});

describe('consent', () => {
  it('touches nothing before the card is answered, nor after a no', async () => {
    const { fake, host, run, decline, toolkit } = toolkitUnderTest({ shouldAskBeforeActing: true });
    const result = await run('click', { x: 1, y: 2 }, (card) => {
      expect(card).toMatchObject({ kind: 'act', summary: 'Click (1, 2)' });
      expect(toolkit.isWaitingForUser).toBe(true);
      decline(card);
    });
    expect(result).toMatchObject({ isError: true, text: expect.stringContaining('declined') });
    // A no holds for the rest of the turn: the scroll that follows is turned away without a card
    // of its own.
    expect((await run('scroll', { x: 1, y: 2, direction: 'down' })).text).toContain('The user stopped Pavu.');
    expect(host.setActing).not.toHaveBeenCalled();
    expect(fake.synthesis.movePointer).not.toHaveBeenCalled();
  });

  it.each(['the orb flies', 'the pointer moves'])(
    'drops the click of a turn that is replaced while %s',
    async (moment) => {
      const { fake, gate, host, run } = toolkitUnderTest();
      // A new turn begins as soon as the old one stops. The click must therefore check the turn it
      // started in, since asking whether any turn is running would let it through.
      const askAnew = () => {
        gate.stopCurrentTurn();
        gate.beginTurn();
      };
      if (moment === 'the orb flies') host.emitOverlayEvent.mockImplementationOnce(askAnew);
      else fake.synthesis.movePointer.mockImplementationOnce(async () => askAnew());
      expect((await run('click', { x: 0, y: 0 })).text).toContain('The user stopped Pavu.');
      expect(fake.synthesis.click).not.toHaveBeenCalled();
      // The new turn is not affected by the stop of the old one, so its own click succeeds.
      expect((await run('click', { x: 0, y: 0 })).isError).toBeUndefined();
    },
  );

  it('shows the draft before a click on Send, even with asking switched off', async () => {
    const { fake, inspector, cards, run, allow, decline } = toolkitUnderTest();
    // The label alone makes this click outward, so it gets a card although asking is off by
    // default here.
    inspector.elementAt.mockResolvedValue(button('Send'));
    inspector.focusedElement.mockResolvedValue({
      ...element,
      role: 'Edit',
      label: 'Message',
      value: ' hi ',
      isEditable: true,
    });
    // Blanks around the recipient and the draft are trimmed: the card shows Sam and hi.
    const input = { x: 105, y: 105, sends_to: ' Sam ' };
    expect((await run('click', input, decline)).text).toContain('nothing was sent');
    expect(cards).toMatchObject([{ kind: 'outward', summary: 'Mail · Send', details: { to: 'Sam', message: 'hi' } }]);
    expect(fake.synthesis.click).not.toHaveBeenCalled();
    await run('click', input, allow);
    expect(fake.synthesis.click).toHaveBeenCalledOnce();
  });

  it('asks about any click that names a recipient', async () => {
    const { fake, inspector, cards, run, decline } = toolkitUnderTest();
    // Nothing is found under the pointer here, so the card falls back to the description that the
    // brain gave and to a general name for the app.
    await run('click', { x: 105, y: 105, sends_to: 'Sam', target_description: 'the blue arrow' }, decline);
    inspector.elementAt.mockResolvedValue(button('Senden'));
    await run('click', { x: 105, y: 105, sends_to: 'Sam' }, decline);
    expect(fake.synthesis.click).not.toHaveBeenCalled();
    // A recipient of blanks counts as none, and Senden is not taken for an outward label, so this
    // third click adds no card.
    await run('click', { x: 105, y: 105, sends_to: ' ' }, decline);
    expect(cards.map(({ summary }) => summary)).toEqual(['The app in front · the blue arrow', 'Mail · Senden']);
  });

  it('spends one yes on one single click, whether or not the screen shows it', async () => {
    const { fake, inspector, cards, run, allow, decline } = toolkitUnderTest();
    inspector.elementAt.mockResolvedValue(button('Delete'));
    // A double click on Delete could delete twice, so it is carried out as a single one. The click
    // after it needs a card again, and the no leaves one click in all.
    await run('click', { x: 105, y: 105, double_click: true }, allow);
    await run('click', { x: 105, y: 105 }, decline);
    expect(cards).toHaveLength(2);
    expect(fake.synthesis.click.mock.calls).toEqual([['left', false]]);
  });

  it.each(['the control', 'the draft'])('clicks nothing when %s changed while the card was up', async (changed) => {
    const { fake, inspector, run, allow } = toolkitUnderTest();
    const draft = (value: string) => ({ ...element, role: 'Edit', label: 'Message', value, isEditable: true });
    inspector.elementAt.mockResolvedValue(button('Send'));
    inspector.focusedElement.mockResolvedValue(draft('hi'));
    // The change is made inside the card's callback, before the yes, so it can only be noticed by
    // looking again after the answer.
    const result = await run('click', { x: 105, y: 105 }, (card) => {
      if (changed === 'the control') inspector.elementAt.mockResolvedValue(button('Delete'));
      else inspector.focusedElement.mockResolvedValue(draft('I quit'));
      allow(card);
    });
    expect(result).toMatchObject({ isError: true, text: expect.stringContaining('Nothing was pressed') });
    expect(fake.synthesis.click).not.toHaveBeenCalled();
  });

  it('refuses the first click of a turn in the file manager, but never a scroll', async () => {
    const { toolkit, fake, run } = toolkitUnderTest();
    // The turn begins with the file manager in front. The scroll passes and does not use up the
    // refusal, the first click is refused, and the second goes through.
    toolkit.beginTurn({ frontmostAppName: 'File Explorer', screenMap: null });
    expect((await run('scroll', { x: 1, y: 1, direction: 'up' })).text).toBe('Scrolled up.');
    expect(fake.synthesis.scroll).toHaveBeenCalledWith('up', 5);
    expect((await run('click', { x: 1, y: 1 })).text).toContain('Not done: File Explorer is in front');
    expect((await run('click', { x: 1, y: 1 })).text).toContain('Clicked');
  });
});

// These run against a pretend Mac, where a control can also be pressed through accessibility when
// the plain click has no effect.
describe('what the brain is told', () => {
  /** A Mac whose button can be pressed through accessibility; `landsAt` is where its pointer ends. */
  function macWithButton(landsAt = { x: 210, y: 210 }, overrides = {}) {
    const setup = toolkitUnderTest({ os: 'darwin' });
    const actions: string[] = [];
    // With no inspector, looking at elements goes through the faked process runner below, as
    // moving, clicking and pressing do.
    setup.fake.inspector = null;
    setup.fake.processes.run.mockImplementation(async (file, values) => {
      // Each capture writes the same blank picture, so the comparison before and after a click
      // finds no change unless a test arranges one.
      if (file === 'screencapture') return writeBlankPicture(values.at(-1) ?? '');
      const { action, shouldPress } = JSON.parse(values.at(-1) ?? '');
      // Plain lookups carry neither an action nor a press and are left out, so the list holds just
      // what was done, in order.
      if (action || shouldPress) actions.push(action ?? 'press');
      const control = { role: 'AXPopUpButton', name: 'Sort', frame: element.frame, canPress: true, ...overrides };
      return JSON.stringify({
        landed: landsAt,
        appName: 'Mail',
        pid: 7,
        hit: control,
        control,
        pressed: shouldPress ?? null,
      });
    });
    return { ...setup, actions };
  }

  function writeBlankPicture(path: string): string {
    writeFileSync(path, plainImage({ width: 8, height: 8 }).toPNG());
    return '';
  }

  // A press through accessibility stands for one left click. It may follow a left click that did
  // nothing, but would not be the same as a double or right click, so those end with the report.
  it.each([
    [{}, ['move', 'left', 'press'], 'after the click, nor after a press through accessibility:'],
    [{ double_click: true }, ['move', 'left'], 'after the click:'],
    [{ button: 'right' }, ['move', 'right'], 'after the click:'],
  ])(
    'presses a control that ignored the click %j only when that is the same thing',
    async (options, expected, told) => {
      const { run, actions } = macWithButton();
      const { text } = await run('click', { x: 105, y: 105, ...options });
      expect(actions).toEqual(expected);
      expect(text).toContain(`(menu button "Sort"). Nothing on screen changed around it ${told}`);
    },
  );

  it('does not click where the pointer fell short', async () => {
    // The aim is (210, 210) and the pointer stops 10 points to the right, beyond the 3 that are
    // tolerated. The left click is left out, and the press, which needs no pointer, takes its
    // place.
    const { run, actions } = macWithButton({ x: 220, y: 210 });
    const { text } = await run('click', { x: 105, y: 105 });
    expect(actions).toEqual(['move', 'press']);
    expect(text).toContain('(it stopped at 220, 210), so nothing was clicked, but the control was pressed');
  });

  it('never presses an outward click again, nor suggests it', async () => {
    // A payment may take seconds to show, so an unchanged screen does not prove that the click
    // failed, and pressing on top of it could pay twice.
    const { run, actions, allow } = macWithButton(undefined, { name: 'Pay now' });
    for (let attempt = 0; attempt < 2; attempt++) {
      const { text } = await run('click', { x: 105, y: 105 }, allow);
      // Emptying the list as it is read lets the second round be judged by itself.
      expect(actions.splice(0)).toEqual(['move', 'left']);
      expect(text).toContain('Before anything else, call look_at_screen');
      expect(text).not.toMatch(/shortcut/);
    }
  });

  // A click that fell short did nothing, so without a press the yes still stands and the second
  // try shows no new card. With a press the yes has been used, and the second try has to ask
  // again.
  it.each([
    [false, 1],
    [true, 2],
  ])('keeps the yes for a click that fell short, unless it was pressed (%s)', async (canPress, cardCount) => {
    const { run, cards, allow } = macWithButton({ x: 220, y: 210 }, { name: 'Pay now', canPress });
    await run('click', { x: 105, y: 105 }, allow);
    await run('click', { x: 105, y: 105 }, allow);
    expect(cards).toHaveLength(cardCount);
  });

  it('reports a change, and counts the clicks on one spot', async () => {
    const { fake, run } = toolkitUnderTest();
    // One capture differs from those that follow, which is what makes the first click appear to
    // change the screen.
    fake.displays.capture.mockResolvedValueOnce([{ displayId: 1, image: plainImage({ width: 800, height: 600 }, 0) }]);
    expect((await run('click', { x: 50, y: 50, target_description: 'the tab' })).text).toBe(
      'Clicked the tab (nothing accessibility could name). The screen changed around it. Call look_at_screen to see the result.',
    );
    // Seven picture pixels from the first click, which is too far to count as the same spot.
    expect((await run('click', { x: 57, y: 50 })).text).not.toContain('same spot');
    // Three pixels from the first click and four from the second, so both count along with this
    // one, although those two were not near enough to each other.
    expect((await run('click', { x: 53, y: 50 })).text).toMatch(/no button or link was found.*same spot 3 times now/);
  });
});
