import type { SpeechProviderId } from './voices';

// The expressive voices perform three kinds of markup: "[warm]" cues, "<emphasis>" tags and "<|…|>" control tags.
// Nothing else may read it aloud or show it.

const maximumCueLength = 80;
const cueCharacter = String.raw`[^\[\]\r\n]`;
const cue = String.raw`\[${cueCharacter}{1,${maximumCueLength}}\]`;

const cuePattern = new RegExp(cue, 'g');
const completeVoiceCuePattern = new RegExp(String.raw`\s*${cue}\s*`, 'g');
const unfinishedVoiceCuePattern = new RegExp(String.raw`\s*\[${cueCharacter}{0,${maximumCueLength}}$`);
const leadingVoiceCuesPattern = new RegExp(String.raw`^(?:\s*${cue})+`);
const oneOffSoundPattern = /laugh|chuckl|giggl|sigh|gasp|yawn|cough|sniff|breath|break|pause|clear/i;

const phonemeSpanPattern = /<\|phoneme_start\|>.*?<\|phoneme_end\|>/gs;
const unfinishedPhonemeSpanPattern = /<\|phoneme_start\|>.*$/s;
const controlTagPattern = /<\|[^<>|\r\n]{1,40}\|>/g;
const pairedTagPattern = /<\/?[a-z][a-z-]{1,24}>/g;
const unfinishedTagPattern = /<(?:\|[^<>|\r\n]{0,40}\|?|\/?[a-z][a-z-]{0,24})?$/;
const possibleTagStartPattern = /<[^<>\r\n]{0,40}$/;
const pairedVoiceTagPattern = /<\/?(?:emphasis|soft|whisper|slow|fast|stress)>/gi;
const unfinishedVoiceTagPattern = /<\/?[a-z]{0,10}$/i;

const voiceMarkupPattern = new RegExp(`(${controlTagPattern.source}|${pairedTagPattern.source}|${cue})`);
const markdownOrControlTagPattern = new RegExp(`(${controlTagPattern.source})|[*_\`#]`, 'g');

export function collapseSpaces(text: string): string {
  return text.replace(/ {2,}/g, ' ');
}

export function stripVoiceCues(text: string): string {
  const words = text
    .replace(phonemeSpanPattern, ' ')
    .replace(unfinishedPhonemeSpanPattern, '')
    .replace(controlTagPattern, ' ')
    .replace(pairedTagPattern, '')
    .replace(unfinishedTagPattern, '')
    .replace(completeVoiceCuePattern, ' ')
    .replace(unfinishedVoiceCuePattern, '');
  return collapseSpaces(words)
    .replace(/ ([,.!?;:…])/g, '$1')
    .trim();
}

/** The words that will be heard, even of a text that is still being written. */
export function spokenWordsOf(text: string): string {
  return stripVoiceCues(text.replace(pairedVoiceTagPattern, '').replace(unfinishedVoiceTagPattern, ''));
}

/** Whether the text ends inside markup, where it must not be cut. */
export function hasOpenVoiceMarkup(text: string): boolean {
  if (unfinishedVoiceCuePattern.test(text.replace(completeVoiceCuePattern, ' '))) return true;
  const withoutSpans = text.replace(phonemeSpanPattern, ' ');
  if (unfinishedPhonemeSpanPattern.test(withoutSpans)) return true;
  const withoutControlTags = withoutSpans.replace(controlTagPattern, ' ');
  return possibleTagStartPattern.test(withoutControlTags) || hasUnclosedTag(withoutControlTags);
}

function hasUnclosedTag(text: string): boolean {
  const openTags: string[] = [];
  for (const tag of text.match(pairedTagPattern) ?? []) {
    if (!tag.startsWith('</')) {
      openTags.push(tag);
      continue;
    }
    const partner = openTags.lastIndexOf(tag.replace('/', ''));
    if (partner >= 0) openTags.splice(partner, 1);
  }
  return openTags.length > 0;
}

/** A voice that gets one sentence at a time forgets the reply's mood, so each sentence is reminded of it. */
export function carryVoiceMood(sentence: string, carriedMood: string | null): { text: string; mood: string | null } {
  const leadingCues = leadingVoiceCuesPattern.exec(sentence)?.[0].match(cuePattern);
  if (!leadingCues) return { text: carriedMood ? `${carriedMood} ${sentence}` : sentence, mood: carriedMood };
  const mood = leadingCues.filter((leadingCue) => !oneOffSoundPattern.test(leadingCue)).join('');
  return { text: sentence, mood: mood || carriedMood };
}

function voiceCuesForElevenLabs(text: string): string {
  return collapseSpaces(
    text
      .replace(phonemeSpanPattern, ' ')
      .replace(controlTagPattern, ' ')
      .replace(/<whisper>\s*/gi, '[whispers] ')
      .replace(pairedTagPattern, ''),
  );
}

/** The text in the dialect of the voice that will speak it. */
export function voiceTextFor(providerId: SpeechProviderId, text: string): string {
  return providerId === 'elevenlabs' ? voiceCuesForElevenLabs(text) : text;
}

export function stripMarkdownForSpeech(text: string): string {
  return text.replace(markdownOrControlTagPattern, '$1');
}

/** Rewrites what stands between the markup, and leaves the markup as it is. */
export function mapOutsideVoiceMarkup(text: string, rewrite: (plainText: string) => string): string {
  return text
    .split(voiceMarkupPattern)
    .map((piece, index) => (index % 2 === 0 ? rewrite(piece) : piece))
    .join('');
}
