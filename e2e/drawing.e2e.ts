import { globSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { type Point, translate } from '@common/geometry/point';
import { distanceToRect, inflateRect, type Rect, rectCenter } from '@common/geometry/rect';
import { draw, fault } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import type { RunningPavu } from '@dev/harness/runningPavu';
import type { Locator } from '@playwright/test';
import { projectPath } from '../config/layerAliases';
import { expect, test } from './fixtures';
import { boxOf, countPixels } from './pixels';

const inkOnLight = '#0b6e9e';
const crankSteel = '#626262';
const markers = { green: '#23844a', red: '#cf3a34' };

const pixelsOf = (pavu: RunningPavu, area: Rect, color: string) => expect.poll(() => countPixels(pavu, area, color));

async function drag(pavu: RunningPavu, handle: Locator, by: Point): Promise<void> {
  const { mouse } = pavu.display();
  await pavu.pointAt(handle);
  const { x, y } = translate(rectCenter(await boxOf(handle)), by.x, by.y);
  await mouse.down();
  await mouse.move(x, y, { steps: 2 });
  await mouse.up();
}

test('marks and handwriting are inked by the orb, let clicks through, and go with Escape', async ({ pavu, cloud }) => {
  const program = `
    say('press send, and you are all done with this one for today.');
    circle(find('Send'));
    box(find('Forward'), { label: 'not this' });
    write(screen.w * 0.8, screen.h * 0.25, 'Well done');
    say('there.');`;
  // The turn never ends, so the orb stays where the pen stopped.
  cloud.stateOf(standInBrain).answer(/which button/, [draw(program), fault.stall()]);
  const forward = pavu.sampleApp.getByRole('button', { name: 'Forward' });
  const aroundForward = inflateRect(await boxOf(forward), 12);
  const writing = { x: 950, y: 170, width: 400, height: 110 };
  await pixelsOf(pavu, writing, inkOnLight).toBe(0);

  await pavu.hear('which button is it?');
  await expect(pavu.overlay.getByText('not this')).toBeVisible();
  await pixelsOf(pavu, aroundForward, inkOnLight).toBeGreaterThan(150);
  await expect
    .poll(async () => distanceToRect(await boxOf(pavu.overlay.locator('[data-orb]')), writing))
    .toBeLessThan(30);
  await pixelsOf(pavu, writing, inkOnLight).toBeGreaterThan(900);

  await forward.click();
  await expect(pavu.sampleApp.locator('output')).toHaveText('Forwarded');
  await pavu.display().keyboard.press('Escape');
  await expect(pavu.overlay.locator('[data-ink], [data-mark]')).toHaveCount(0);
});

test('a flow chart is dragged, its pill asks for maths and a chart, and a closed card is forgotten', async ({
  pavu,
  cloud,
}) => {
  const brain = cloud.stateOf(standInBrain);
  const flowChart = `
    const p = paper({ title: 'saving' });
    say('pay goes to the bank.');
    p.flow([{ label: 'pay', icon: 'money', color: 'red' }, { label: 'bank', icon: 'building', color: 'blue' }]);
    followups(['how fast does it grow?', 'is it safe?']);`;
  const chart = `
    const p = paper({ title: 'growth' });
    say('it curves upwards.');
    p.math(250, 300, 'A = P(1 + r)ⁿ');
    p.shape('curve', { points: [[520, 520], [720, 440], [920, 150]], color: 'green' });`;
  brain.answer(/saving/, draw(flowChart));
  brain.answer(/how fast does it grow/, draw(chart));

  await pavu.ask('how does saving work?');
  const saving = pavu.overlay.getByRole('figure', { name: 'saving' });
  const pill = pavu.overlay.getByRole('button', { name: 'how fast does it grow?' });
  await expect(saving.getByText('bank')).toBeVisible();
  await pixelsOf(pavu, await boxOf(saving), markers.red).toBeGreaterThan(200);
  await pavu.pointAt(pill);

  const [card, pills] = [await boxOf(saving), await boxOf(pavu.overlay.locator('[data-followups]'))];
  await drag(pavu, saving.locator('[data-paper-handle]'), { x: -90, y: 40 });
  expect(await boxOf(saving)).toEqual(translate(card, -90, 40));
  expect(await boxOf(pavu.overlay.locator('[data-followups]'))).toEqual(translate(pills, -90, 40));

  // A release that the overlay never heard must not leave the card stuck to the pointer.
  await pavu.pointAt(saving.locator('[data-paper-handle]'));
  await pavu.display().mouse.down();
  await saving.dispatchEvent('pointermove', { buttons: 0 });
  await pavu.display().mouse.move(700, 400);
  expect(await boxOf(saving)).toEqual(translate(card, -90, 40));
  await pavu.display().mouse.up();

  const followUp = await pavu.turnStartedBy(() => pavu.click(pill));
  expect(followUp).toMatchObject({ userText: 'how fast does it grow?', tools: ['draw'] });
  expect(brain.asked.at(-1)?.context).toContain('"saving" (the user dragged it to a new spot)');
  const growth = pavu.overlay.getByRole('figure', { name: 'growth' });
  await expect(growth).toContainText('A = P(1 + r)');
  await pixelsOf(pavu, await boxOf(growth), markers.green).toBeGreaterThan(300);

  await pavu.click(saving.getByRole('button', { name: 'Close the paper' }));
  await expect(saving).toHaveCount(0);
  await pavu.ask('thanks');
  expect(brain.asked.at(-1)?.context).toContain('a paper card "growth"');
  expect(brain.asked.at(-1)?.context).not.toContain('a paper card "saving"');
});

test('a kit builds itself and moves, and is turned, dragged and cleared', async ({ startPavu, cloud }) => {
  const brain = cloud.stateOf(standInBrain);
  const program = `
    const s = scene3d({ title: 'an engine', at: { x: 250, y: 150, w: 300, h: 300 } });
    say('it runs.');
    s.piston({ bore: 0.5, stroke: 1 });`;
  brain.answer(/engine/, draw(program));
  // Without a graphics card each pixel of each frame is costly.
  const pavu = await startPavu({ desktop: { displays: [{ width: 800, height: 600 }], framesPerSecond: 6 } });
  const place = { x: 250, y: 150, width: 300, height: 300 };
  const steelBefore = await countPixels(pavu, place, crankSteel);
  await pavu.ask('build me an engine');
  await expect(pavu.overlay.locator('[data-scene-label]').getByText('spark plug')).toBeVisible();

  await pixelsOf(pavu, place, crankSteel).toBeGreaterThan(steelBefore + 1000);

  // A label follows its part, and the turntable keeps the piston on its axis: only the crank raises and lowers it.
  const pistonLabel = pavu.overlay.locator('[data-scene-label]').getByText('piston', { exact: true });
  const heights: number[] = [];
  const riseAndFall = async () => {
    heights.push((await boxOf(pistonLabel)).y);
    const steps = heights.map((height, index) => height - (heights[index - 1] ?? height));
    return Math.min(Math.max(...steps), -Math.min(...steps));
  };
  await expect.poll(riseAndFall, { intervals: [200] }).toBeGreaterThan(5);

  const model = pavu.overlay.locator('[data-scene] canvas');
  const { keyboard } = pavu.display();
  await drag(pavu, model, { x: 60, y: 0 });
  await keyboard.down('Shift');
  await drag(pavu, model, { x: 40, y: 20 });
  await keyboard.up('Shift');
  expect(await boxOf(model)).toEqual(translate(place, 40, 20));
  await pavu.ask('thanks');
  expect(brain.asked.at(-1)?.context).toContain('moved it and turned it to look at it from another side');

  await pavu.click(pavu.overlay.getByRole('button', { name: 'Clear' }));
  await expect(model).toHaveCount(0);
});

test("the overlay's first load holds neither the 3-D library nor the model runtime", () => {
  const firstLoad = new Set([projectPath('out/renderer/overlay.html')]);
  for (const file of firstLoad) {
    const references = readFileSync(file, 'utf8').matchAll(
      /(?:src=|href=|from ?|import ?)["'`](\.\/[^"'`]+\.js)["'`]/g,
    );
    for (const [, path = ''] of references) firstLoad.add(join(dirname(file), path));
  }
  const holding = (files: Iterable<string>, text: string) =>
    [...files].filter((file) => readFileSync(file, 'utf8').includes(text));

  expect(holding(firstLoad, 'drawReveal')).not.toEqual([]);
  for (const library of ['THREE.WebGLRenderer', 'onnxruntime']) {
    expect(holding(globSync(projectPath('out/renderer/assets/*.js')), library)).not.toEqual([]);
    expect(holding(firstLoad, library)).toEqual([]);
  }
});
