/*
 * Runs the fixture in a process of its own under a virtual X server, then compares the JSON it
 * prints with the input it made. This exercises the real hook and the real synthesis together.
 */
import { lacks } from '@dev/testing/machineNeeds';
import { expect, test } from 'vitest';
import { projectPath } from '../../../config/layerAliases';
import { nodeProcesses } from '../node/processes';

test('the native hook sees the clicks and keys that are synthesized', async ({ skip }) => {
  skip(...lacks('xvfb'));
  const node = [process.execPath, '--import', projectPath('config/runTypeScript.ts')];
  const script = `${import.meta.dirname}/driveNativeInput.fixture.ts`;
  const output = await nodeProcesses.run('xvfb-run', ['--auto-servernum', ...node, script], { timeoutMs: 25_000 });

  // Takes the first line that starts with a brace, past anything else that was printed. Without
  // one, the whole output goes to the parser, whose error then quotes from it.
  const { pointer, hasBlockedWhileMoving, seen } = JSON.parse(output.match(/^\{.*/m)?.[0] ?? output);
  expect(pointer).toEqual({ x: 200, y: 120 });
  expect(hasBlockedWhileMoving).toBe(false);
  // Order and extra events do not matter. The left click without modifiers shows that the keys
  // were released.
  expect(seen).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ type: 'mousedown', button: 'right', clicks: 1 }),
      expect.objectContaining({ type: 'mousedown', button: 'left', ctrlKey: false, altKey: false }),
      expect.objectContaining({ type: 'keydown', key: 'W', ctrlKey: true, altKey: true }),
      expect.objectContaining({ type: 'keydown', key: 'S', ctrlKey: true, altKey: true }),
      { type: 'wheel', direction: 'vertical', rotation: 1 },
    ]),
  );
});
