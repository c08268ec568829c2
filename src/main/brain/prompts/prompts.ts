import leanTools from './leanTools.md?raw';

/** The texts from which a turn's system text is put together. Each addendum begins with a blank line. */
export type Prompts = Record<
  | 'pavuSystemPrompt'
  | 'drawingPromptAddendum'
  | 'fishVoicePromptAddendum'
  | 'elevenLabsVoicePromptAddendum'
  | 'computerUseDisabledPromptAddendum'
  | 'sparksPromptAddendum'
  | 'whisperPromptAddendum'
  | 'deskPromptAddendum'
  | 'windowsPromptAddendum'
  | 'whisperSystemPrompt',
  string
>;

export const leanToolsNote = `\n\n${leanTools.trim()}`;
