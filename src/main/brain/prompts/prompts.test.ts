/*
 * Checks the assembled prompts against the code that they describe. The first test compares the
 * system text of full, lean and whisper requests with the expected sections, and the second looks
 * up the names used in the prompts among the tool schemas. The others pin a few warnings and hold
 * every worked example to the form of one short spoken line followed by drawing code.
 */
import { countWords } from '@common/text';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, it } from 'vitest';
import { splitProgram } from '../drawProgram/splitProgram';
import { buildLeanTurnRequest, buildTurnRequest } from '../turn/turnRequest';
import { drawingExamples } from './drawingExamples';
import * as prompts from './prompts';

/**
 * Every feature is on, so that a prompt which mentions an optional tool finds it among the
 * schemas.
 */
const everything = {
  isComputerUseEnabled: true,
  areSparksEnabled: true,
  areMeetingsAvailable: true,
  isWhisperAvailable: true,
  hasDesk: true,
};

it('teaches what the turn can use, in a fixed order', () => {
  installFakeDesktop({ os: 'win32' });
  // With computer use off, the note that says so is expected; without a desk, its addendum is not.
  const options = { ...everything, isComputerUseEnabled: false, hasDesk: false, expressiveVoice: 'fish' as const };
  const addenda = [
    prompts.fishVoicePromptAddendum,
    prompts.computerUseDisabledPromptAddendum,
    prompts.sparksPromptAddendum,
    prompts.whisperPromptAddendum,
    prompts.windowsPromptAddendum,
  ].join('');
  expect(buildTurnRequest(options).system).toBe(prompts.pavuSystemPrompt + prompts.drawingPromptAddendum + addenda);
  expect(buildLeanTurnRequest(options).system).toBe(prompts.pavuSystemPrompt + prompts.leanToolsNote + addenda);
  // A lean whisper takes its own short prompt in place of the base and all addenda, and gets no
  // tools.
  expect(buildLeanTurnRequest({ ...options, isLeanWhisper: true })).toEqual({
    system: prompts.whisperSystemPrompt,
    tools: [],
    isLean: false,
  });
});

it('names only tools and fields that exist', () => {
  installFakeDesktop();
  const schemas = JSON.stringify([buildTurnRequest(everything).tools, buildLeanTurnRequest(everything).tools]);
  // Matches lower-case words joined by underscores, such as sends_to. The lookbehind skips a name
  // that directly follows `<`, so tags are not taken for tools.
  const names =
    Object.values(prompts)
      .join('\n')
      .match(/(?<![<\w])[a-z]+(_[a-z]+)+/g) ?? [];
  expect(names.filter((name) => !schemas.includes(`"${name}"`))).toEqual([]);
  // Keeps the check above from passing merely because the pattern found nothing.
  expect(names).toContain('sends_to');
});

it.each([
  ["an axis, a timeline or a vector is p.shape('line', {from, to, arrow: true})", prompts.drawingPromptAddendum],
  ['there is no Intl, and toLocaleString ignores its arguments', prompts.drawingPromptAddendum],
  ['may show in a screenshot', prompts.pavuSystemPrompt],
])('warns of what the brain cannot find out by itself: %s', (warning, prompt) => {
  expect(prompt).toContain(warning);
});

it.each(drawingExamples)('the example "$question" keeps to the form that it teaches', ({ program }) => {
  // The first entry is set aside; the rest must match the count of `say(` in the source, which is
  // six for the matrices example.
  const [, ...beats] = splitProgram(program, true);
  expect(beats).toHaveLength(program.split('say(').length - 1);
  for (const { say, code } of beats) {
    expect(countWords(say ?? '')).toBeGreaterThanOrEqual(4);
    expect(countWords(say ?? '')).toBeLessThanOrEqual(10);
    expect(code.trim()).not.toBe('');
  }
});
