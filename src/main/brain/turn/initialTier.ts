/*
 * Chooses the smart or the fast tier by matching the user's words against phrase lists. A visual
 * word or followsAction is enough for smart; an action word counts only outside a plain question.
 */
import type { BrainTier } from '../modelClient';

function anyOf(phrases: string[]): RegExp {
  // String.raw keeps \b a word boundary; in a plain template it would be a backspace. Thus "open"
  // doesn't match "opening".
  return new RegExp(String.raw`\b(${phrases.join('|')})\b`, 'i');
}

const actionWords = anyOf([
  'open|play|click|press|tap|type|send|search|scroll|close|quit|launch|start|pause|resume|mute|unmute',
  'turn on|turn off|fill|reply|post|create|add|delete|remove|move|switch|go to|navigate|book|schedule',
  'install|download|upload|rename|save|copy|paste|select|drag|record|take (a )?notes?',
  'watch this|watch me|teach you|show you how',
]);

const visualWords = anyOf([
  'draw|drawing|sketch|show|visualise|visualize|diagram|illustrate|picture of',
  '3d|3-d|three d|three-d|model of|whiteboard|the board',
  'explain|walk me through|break (it|this|that) down',
  String.raw`how (does|do)\b.*\bwork`,
]);

/**
 * "where is the play button" stays fast despite "play", but "why not, can you play it" is a
 * request and goes to smart.
 */
const plainQuestion = /^(what|why|how|where|who|which|is|are|does|do)\b(?!.*\b(can|could|would|will) you\b)/i;

/** Acting and drawing need the smart model; a question is answered sooner by the fast one. */
export function initialTierFor(userText: string, followsAction: boolean): BrainTier {
  const text = userText.trim();
  const isActionRequest = actionWords.test(text) && !plainQuestion.test(text);
  return isActionRequest || visualWords.test(text) || followsAction ? 'smart' : 'fast';
}
