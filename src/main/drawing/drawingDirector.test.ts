/*
 * Runs short drawing programs through a real director by way of `DrawingStudio`, and checks the
 * events sent to the overlay, the cues waiting on the voice, the answer given to the brain and the
 * block that describes the drawings. Drawing only plans items; a cue has to be fired, or `hear()`
 * called, before a beat counts as seen. Every test makes its own studio, so ids start again at
 * `d1.`, and the number goes up with each new session. Tests that call `showCard` first await
 * `loadSpareEngines`, because the card's sandbox is made synchronously.
 */
import { DrawingStudio, drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, it } from 'vitest';
import { loadSpareEngines } from './sandbox/spareEngines';

describe('timing', () => {
  it('plans each beat at once and reveals it at its line, for as long as the line is still heard', async () => {
    const studio = new DrawingStudio();
    const line = 'x'.repeat(30);
    await studio.draw(`circle(1, 1)\nsay("no drawing")\nsay("${line}")\nbox(1, 1)\nsay("last")\nbox(2, 2)`);
    // `splice(0)` also empties the list, so the later check sees the reveals alone. There are
    // three plans for four beats, because the beat that only speaks has no items and so gets
    // neither a plan nor a cue.
    expect(studio.events.splice(0).map((event) => event.type)).toEqual(['drawPlan', 'drawPlan', 'drawPlan']);
    // Offsets count the spoken characters with one between lines: "no drawing" is 10 long, so the
    // next line starts at 11, and its 30 characters put "last" at 11 + 30 + 1 = 42. The circle has
    // no line and takes the offset where it stands, 0.
    expect(studio.cues.map((cue) => cue.offset)).toEqual([0, 11, 42]);

    // One duration for each way of timing a beat. With null and no line, the circle gets the
    // silent 1400 ms. 1200 less the 1000 already played leaves 200, under the 300 minimum, so the
    // 30 characters are estimated at 15 a second: 2000 ms. 5000 leaves about 4000, which is used
    // as it is.
    const durations = [null, 1200, 5000];
    for (const [index, cue] of studio.cues.entries()) {
      cue.fire({ durationMs: durations[index] ?? null, startedAt: Date.now() - 1000 });
    }
    // The last time is measured against the real clock, so it may be off by up to 500 ms; the
    // estimated ones are exact.
    expect(studio.events).toEqual([
      { type: 'drawReveal', itemIds: ['d1.k1'], speakingMs: 1400 },
      { type: 'drawReveal', itemIds: ['d1.k2'], speakingMs: 2000 },
      { type: 'drawReveal', itemIds: ['d1.k3'], speakingMs: expect.closeTo(4000, -3) },
    ]);
  });

  it('speaks computed lines, and times a beat by the first of them only when it has no line of its own', async () => {
    const studio = new DrawingStudio();
    const { spoken } = await studio.draw(
      `if (1) say('a'.repeat(45)); box(1, 1)\nsay('own')\nif (1) say(2 + 2); box(1, 1)`,
    );
    // Without a duration the time comes from the line's length: 45 characters at 15 a second give
    // 3000 ms, and "own" gives 3 / 15 s = 200 ms. Timing the second beat by its computed "4" would
    // give 67.
    for (const cue of studio.cues) cue.fire({ durationMs: null, startedAt: 0 });
    expect(spoken).toBe(`${'a'.repeat(45)} own 4`);
    expect(studio.cues.map((cue) => cue.offset)).toEqual([0, 46]);
    expect(studio.events.slice(2)).toMatchObject([{ speakingMs: 3000 }, { speakingMs: 200 }]);
  });
});

// The answer depends on two tallies, beats spoken and beats shown: both zero is an error, while
// shown but not spoken asks for a line. A beat that throws keeps what it drew before the throw, so
// the pill still counts as shown.
describe('the answer to the brain', () => {
  it.each([
    ['', 'Nothing was drawn or said.', true],
    [
      'const ring = circle(1, 1)',
      "It's drawn, but nothing was said: say one short line about it now, in plain words, without drawing it again. Kept names for follow-ups (get(name)): ring.",
      false,
    ],
    [
      `say('look here')\npill(99, 99, 'save'); throw 'oops'`,
      `Drawn and said in 1 beat(s): on the screen: pill "save". The explanation is complete: don't redraw it, don't call draw again for it, and don't repeat or summarise it. Notes: beat 1 ("look here") stopped early: oops.`,
      false,
    ],
  ])('to %j', async (program, text, isError) => {
    expect((await new DrawingStudio().draw(program)).answer).toEqual({ text, isError });
  });

  it('is an error when no call was begun in this turn, whatever an earlier one drew', async () => {
    const studio = new DrawingStudio();
    await studio.draw(`say('here')\ncircle(1, 1)`);
    studio.director.endTurn();
    // `endTurn` drops the session, so `finishCall` has no tally to answer from and falls back to
    // the error.
    expect(studio.director.finishCall()).toEqual({
      text: 'Nothing could be drawn (no screen to draw on).',
      isError: true,
    });
    // The drawings live on the board, not in the session, so they outlast the turn.
    expect(studio.director.hasAnything).toBe(true);
  });

  // The first two programs share a target that can't be recoloured, yet get different notes: an
  // unknown colour is reported ahead of an unsuitable target.
  it.each([
    [`recolor(circle(1, 1), 'red')`, /^recolor works on 3D parts and things on the paper/],
    [`recolor(circle(1, 1), 'red;x')`, /^recolor doesn't know the colour "red;x"$/],
    [`recolor(paper().node(1, 1), 'amber')`, /^recolor doesn't know the colour "amber"$/],
    [`recolor(scene3d().box(), 'amber')`, /^recolor doesn't know the colour "amber"$/],
    [`recolor(scene3d().rocket().wings, 'red')`, /^recolor takes one handle$/],
    [`recolor({ id: 'gone' }, 'red')`, /not drawn/],
  ])('owns up to a recolour that changes nothing: %s', async (program, note) => {
    const { all, notes } = await new DrawingStudio().draw(program);
    expect(all('recolor')).toEqual([]);
    expect(notes).toMatch(note);
  });
});

describe('turns', () => {
  it('shares one sandbox between the calls of a turn, and passes only kept names to the next', async () => {
    const studio = new DrawingStudio();
    // The second argument is the turn's key. Repeating it reuses the session, so `size` is still
    // defined, the id goes on to `d1.k2` and the tool use is recorded once.
    await studio.draw('const size = 9\nconst ring = circle(1, 1)', 'first');
    expect((await studio.draw('circle(size, size)', 'first')).items).toMatchObject([{ id: 'd1.k2', mark: { x: 9 } }]);
    expect(studio.toolUses).toEqual(['drew while explaining']);
    expect(studio.director.describe()).toMatch(
      /^<drawing>\n.*\n- on the screen: circle, circle\nkept names: ring\.\n.*\n<\/drawing>$/,
    );

    // Without a key this is a new turn with a new sandbox: `ring` is reached through `get`, but
    // `size` throws. Erasing the circle also removes the name that pointed to it.
    const next = await studio.draw(`erase(get('ring')); size`);
    expect(next).toMatchObject({
      items: [{ type: 'erase', target: 'd1.k1' }],
      notes: expect.stringContaining('not defined'),
    });
    expect(studio.director.describe()).not.toContain('kept names');
  });

  it('reaches the latest card and scene within the turn that opened them too', async () => {
    const studio = new DrawingStudio();
    await studio.draw('scene3d()');
    await studio.draw('startOver(); scene3d({ at: paper() })', 'second');
    expect((await studio.draw(`get('scene').box(); get('paper').node()`, 'second')).items).toMatchObject([
      { sceneId: 'd2.s2' },
      { paperId: 'd2.p1' },
    ]);
  });

  // The turn's own id prefix decides what stays: `d2.` keeps the new box and its name, and `d1.k1`
  // goes. The clear item takes its id from the board's counter, hence `x1`.
  it('clears only what earlier turns drew', async () => {
    const studio = new DrawingStudio();
    await studio.draw('const old = circle(1, 1)');
    const { items } = await studio.draw('const fresh = box(1, 1); startOver()');
    expect(items.at(-1)).toEqual({ type: 'clear', id: 'x1', keepPrefix: 'd2.' });
    expect(studio.director.describe()).toContain('- on the screen: box\nkept names: fresh.');
  });

  it('starts from nothing on another display and after a reset, without using an id again', async () => {
    const studio = new DrawingStudio();
    await studio.draw('const ring = circle(1, 1)');
    studio.screen = drawingScreen(1000, 800);
    const elsewhere = await studio.draw(`get('ring'); box(1, 1)`);
    expect(elsewhere.notes).toMatch(/^this is on another display, .* taken down; nothing is kept as "ring"$/);
    // The clear is addressed to the display being left and revealed at once, without waiting for
    // the voice. Skipping the first event passes over the circle's plan.
    expect(studio.events.slice(1, 3)).toMatchObject([
      { type: 'drawPlan', displayKey: '0,0,1440,900', items: [{ type: 'clear', id: 'x1' }] },
      { type: 'drawReveal', itemIds: ['x1'] },
    ]);

    studio.director.reset();
    expect([studio.director.hasAnything, studio.director.describe()]).toEqual([false, '']);
    // The turn counter survives both resets, so the third session is `d3`. An id used again could
    // be mistaken by the overlay for an earlier item.
    expect((await studio.draw('box(1, 1)')).items).toMatchObject([{ id: 'd3.k1' }]);
  });

  it('warns a turn on another display that it cannot build on the card', async () => {
    const studio = new DrawingStudio();
    await studio.draw('paper()');
    expect(studio.director.describe(studio.screen.displayBounds)).toContain('never draw again');
    const block = studio.director.describe(drawingScreen(1000).displayBounds);
    expect(block).toContain('any draw call takes it all down');
    expect(block).not.toContain('never draw again');
  });

  it('does not call an explanation complete when none of it was drawn', async () => {
    const { answer } = await new DrawingStudio().draw(`say('here')\nget('paper').node(1, 1, 'cache')`);
    expect(answer.text).toMatch(/^It was said, but nothing was drawn.*nothing is kept as "paper"/);
  });

  // While a stage is up, a card goes to the display in use as long as that is attached, whatever
  // screen it asked for. Otherwise it opens on its own screen, which takes the earlier card down.
  it.each([
    ['joins the card on another display', true, ['"Web"', '"Desks"']],
    ['does not follow a card to a display that is gone', false, ['"Desks"']],
  ])("a card of Pavu's own %s", async (_name, isAttached, titles) => {
    const studio = new DrawingStudio();
    await studio.draw(`paper({ title: 'Web' })`);
    studio.hear();
    await loadSpareEngines();
    studio.director.showCard({
      program: `paper({ title: 'Desks' })`,
      screen: drawingScreen(1600),
      isAttached: () => isAttached,
    });
    expect(studio.director.describe().match(/(?<=paper card )"\w+"/g)).toEqual(titles);
  });

  it("shows a card of Pavu's own at once, in a turn of its own", async () => {
    const { director, screen, events, toolUses } = new DrawingStudio();
    await loadSpareEngines();
    // The same note twice comes back once, since `takeNotes` removes duplicates.
    expect(director.showCard({ program: `box(1, 1); get('a'); get('a')`, screen })).toEqual({
      isShown: true,
      notes: ['nothing is kept as "a"'],
    });
    expect(events).toMatchObject([{ type: 'drawPlan' }, { type: 'drawReveal', itemIds: ['d1.k1'] }]);
    expect(director.showCard({ program: '', screen }).isShown).toBe(false);
    // Only `beginCall` records a tool use, and `showCard` never goes through it.
    expect(toolUses).toEqual([]);
  });

  // Both programs declare `card`, but each runs in its own sandbox, so the streaming call's `card`
  // still means "Web". At 1440 both cards fit and the node lands on `d1.p1`; at 1280 "Web" makes
  // way, and the node is left out with a note.
  it.each([
    ['beside it', 1440, 1440, ['d1.p1'], /^$/],
    ['beside it, wherever the pointer is', 1440, 1600, ['d1.p1'], /^$/],
    ['in its place, and says so', 1280, 1280, [], /"Web" was taken down to make room.*no longer up/],
  ])("puts a card of Pavu's own, while a call streams, %s", async (_name, width, pointersWidth, cards, notes) => {
    const studio = new DrawingStudio(drawingScreen(width));
    const { director, screen, events } = studio;
    const run = (code: string) => {
      const beat = { index: 1, say: 'so', code, isComplete: true };
      director.runBeat({ beat, atSpokenOffset: 0, sayLength: 2, speak: () => 0 });
    };
    await loadSpareEngines();
    director.beginCall({ turnKey: 'turn', callKey: 'call', screen });
    run(`const card = paper({ title: 'Web' })`);
    studio.hear();
    await loadSpareEngines();
    director.showCard({ program: `const card = paper({ title: 'Desks' })`, screen: drawingScreen(pointersWidth) });
    run(`card.node(1, 1, 'server')`);

    const items = events.flatMap((event) => (event.type === 'drawPlan' ? event.items : []));
    expect(items.flatMap((item) => (item.type === 'paperItem' ? item.paperId : []))).toEqual(cards);
    expect(director.finishCall().text.split(' Notes: ')[1] ?? '').toMatch(notes);
  });

  // The warning in the description and the erase that follows must agree, or the model would be
  // told the wrong thing about room for another card.
  it.each([
    [1280, 'paper()', true],
    [1280, 'scene3d()', true],
    [1440, 'paper()', false],
  ])('on a display %i wide, tells before and after %s whether the model goes', async (width, program, isFull) => {
    const studio = new DrawingStudio(drawingScreen(width, 800));
    await studio.draw(`scene3d({ title: 'Fan' }).box()`);
    const warning = 'a new card would take down the card "Fan" with its 3d model';
    expect(studio.director.describe().includes(warning)).toBe(isFull);
    const { all, notes } = await studio.draw(program);
    expect(all('erase')).toHaveLength(Number(isFull));
    expect(notes).toMatch(isFull ? /the card "Fan" with its 3d model was taken down/ : /^$/);
  });

  // The row is 40 high and normally sits at 750. With boxes at 740 and 660 it rises to 610 and
  // ends at 650, 10 above the upper box. A box far to the left doesn't hide it, and a region over
  // the whole screen leaves nowhere better to go.
  it.each([
    ['keep their place beside a mark', 'box(10, 740, 100, 60)', 750],
    ['rise above the marks that they would hide', 'box(600, 740, 100, 60); box(600, 660, 100, 60)', 610],
    ['keep their place when no other is clear', 'region(0, 0, 1440, 900)', 750],
  ])('has follow-up questions without a card %s', async (_name, marks, y) => {
    const { all } = await new DrawingStudio().draw(`${marks}; followups('why?')`);
    expect(all('followups')).toMatchObject([{ rect: { y } }]);
  });

  it('does not put up a card again until it has been closed', async () => {
    const { director, screen, events } = new DrawingStudio();
    const show = async () => {
      await loadSpareEngines();
      expect(director.showCard({ program: `paper({ title: 'Desks' })`, screen }).isShown).toBe(true);
      return events.filter(({ type }) => type === 'drawPlan').length;
    };
    // The second call finds the same program on a paper still on the board and returns before
    // planning anything. `forget` takes that paper off the board, so the third call draws anew.
    expect([await show(), await show()]).toEqual([1, 1]);
    director.forget('d1.p1');
    expect(await show()).toBe(2);
  });

  it('shows one set of follow-up questions at a time', async () => {
    const { items } = await new DrawingStudio().draw(
      `followups('why?'); followups([]); followups(['a', ' ', 'b', 'c', 'd'])`,
    );
    // An empty list only erases the set that is up. Of the last five questions the blank is
    // dropped and the rest are cut to three. The row is centred on the 1440 width: 378 + 684 +
    // 378.
    expect(items).toMatchObject([
      { id: 'd1.f1', questions: ['why?'] },
      { type: 'erase', target: 'd1.f1' },
      { questions: ['a', 'b', 'c'], rect: { x: 378, y: 750, width: 684, height: 40 } },
    ]);
  });
});
