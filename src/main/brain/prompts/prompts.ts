import computerUseDisabled from './computerUseDisabled.md?raw';
import desk from './desk.md?raw';
import drawing from './drawing.md?raw';
import { drawingExamples } from './drawingExamples';
import elevenLabsVoice from './elevenLabsVoice.md?raw';
import fishVoice from './fishVoice.md?raw';
import leanTools from './leanTools.md?raw';
import pavu from './pavu.md?raw';
import sparks from './sparks.md?raw';
import whisper from './whisper.md?raw';
import whisperAlone from './whisperAlone.md?raw';
import windows from './windows.md?raw';

/** Each section begins with a blank line, so that addenda can follow the base prompt in any combination. */
function addendum(...sections: string[]): string {
  return sections.map((section) => `\n\n${section.trim()}`).join('');
}

const examples = drawingExamples.map(
  ({ question, situation, program }) => `"${question}"${situation ? ` (${situation})` : ''}\n${program}`,
);

export const pavuSystemPrompt = pavu.trim();
export const drawingPromptAddendum = addendum(drawing, 'examples:', ...examples);
export const leanToolsNote = addendum(leanTools);
export const fishVoicePromptAddendum = addendum(fishVoice);
export const elevenLabsVoicePromptAddendum = addendum(elevenLabsVoice);
export const computerUseDisabledPromptAddendum = addendum(computerUseDisabled);
export const sparksPromptAddendum = addendum(sparks);
export const whisperPromptAddendum = addendum(whisper);
export const deskPromptAddendum = addendum(desk);
export const windowsPromptAddendum = addendum(windows);

/** The whole system text of a whisper reply that needs no screen. */
export const whisperSystemPrompt = whisperAlone.trim();
