/*
 * Plays turns, cuts the voice off at a chosen beat and checks that the board, the kept names and
 * the overlay's events fall back to what was seen. Drawing plans every beat ahead of the voice;
 * `hear(n)` then lets n beats be heard and drops the rest, while `hear()` lets all of them
 * through. A test therefore draws first, hears second and looks last.
 */
import { DrawingStudio, drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, it } from 'vitest';
import { loadSpareEngines } from './sandbox/spareEngines';

const web = `const p = paper({ title: 'Web' }); const hub = p.node(100, 200, 'server'); followups('why?')`;
const fan = `const s = scene3d({ title: 'Fan' }); s.box([1, 2, 3], { label: 'base' })`;

describe('when the voice is cut off', () => {
  it('keeps the beats that were heard, and has the overlay drop the rest', async () => {
    const studio = new DrawingStudio();
    await studio.draw(`say('one')\nconst ring = circle(9, 9)\nsay('two')\n${web}`);
    studio.hear(1);
    // One counter numbers all kinds of items: the ring took 1, so the card, the node and the
    // follow-ups are `p2`, `i3` and `f4`.
    expect(studio.events.at(-1)).toEqual({ type: 'drawDrop', itemIds: ['d1.p2', 'd1.i3', 'd1.f4'] });
    expect(studio.director.hasStage).toBe(false);
    expect(studio.director.describe()).toMatch(/:\n- on the screen: circle\nkept names: ring\.\n/);
    expect((await studio.draw(`get('paper')`)).notes).toBe('nothing is kept as "paper"');
  });

  it.each([
    [web, `move(get('hub'), { by: [50, 50] }); get('paper').node(1, 1, 'cache')`],
    [web, `erase(get('server')); followups('how?')`],
    [web, 'startOver(); circle(9, 9)'],
    [`${web}; move(hub, { to: [5, 6] })`, 'paper(); paper(); paper()'],
    [
      `${fan}\nsay('on')\nrecolor(s, 'blue'); move(get('base'), { by: [1, 0, 0] }); s.label(get('base'), 'foot')`,
      `recolor(get('foot'), 'red')`,
    ],
  ])('what was seen of %j is as before the unheard %j', async (seen, unheard) => {
    const studio = new DrawingStudio();
    await studio.draw(seen);
    studio.hear();
    const before = studio.director.describe();
    await studio.draw(unheard);
    // Without this, a row whose unheard part changed nothing would pass the last check for free.
    expect(studio.director.describe()).not.toBe(before);
    studio.hear(0);
    expect(studio.director.describe()).toBe(before);
  });

  it('moves a card back that had made room for one that never came', async () => {
    const studio = new DrawingStudio();
    const { items } = await studio.draw(web);
    studio.hear();
    await studio.draw('paper()');
    studio.hear(0);
    // The new card is dropped, then the old card and the follow-ups are planned at their former
    // places. The node, `items[1]`, is not sent, as only cards, stages and follow-ups are
    // compared.
    expect(studio.events.slice(-2)).toMatchObject([
      { type: 'drawDrop', itemIds: ['d2.p1'] },
      { type: 'drawPlan', items: [items[0], items[2]] },
    ]);
  });

  it('brings back no card that the user closed, and keeps a card of its own that went up meanwhile', async () => {
    const studio = new DrawingStudio(drawingScreen(2560, 1440));
    await studio.draw(`${web}\nsay('one')\np.node(1, 1, 'cache')\nsay('two')\npaper({ title: 'Late' })`);
    studio.cues.shift()?.fire({ durationMs: null, startedAt: 0 });
    // `showCard` is not awaited, so its engine has to be ready beforehand.
    await loadSpareEngines();
    studio.director.showCard({ program: `paper({ title: 'Desks' })`, screen: studio.screen });
    expect(studio.events.at(-1)).toMatchObject({ type: 'drawReveal', itemIds: ['d2.p1'] });
    studio.director.forget('d1.p1');
    studio.hear(1);
    // "Web" was closed by the user and "Late" was never heard.
    expect(studio.director.describe().match(/"\w+"/g)).toEqual(['"Desks"']);
    expect((await studio.draw(`get('cache')`)).notes).toBe('nothing is kept as "cache"');
  });
});
