/*
 * Eases the orb's colours, audio level, listening ring and thinking look toward targets chosen by
 * the voice state. It changes the given look in place and must run once per frame, as each call
 * closes only a fixed share of the gap.
 */
import type { CompanionState } from '@common/companion/companionState';
import type { VoiceState } from '@common/companion/voiceState';
import { lerp } from '@common/numbers';
import { easePalette, orbPaletteForVoiceState } from '@renderer/shared/orb/orbPalette';
import type { OrbVisualInputs } from '@renderer/shared/orb/orbVisualInputs';

const faintRing = 0.35;

const moods: Record<VoiceState, { listening: number; thinking: number; followsAudio: boolean }> = {
  idle: { listening: 0, thinking: 0, followsAudio: false },
  listening: { listening: 1, thinking: 0, followsAudio: true },
  processing: { listening: 0, thinking: 1, followsAudio: false },
  responding: { listening: 0, thinking: 0, followsAudio: true },
  acting: { listening: 0, thinking: 0.4, followsAudio: false },
  watching: { listening: faintRing, thinking: 0, followsAudio: false },
};

/** The share of the remaining gap that each frame closes. */
const easing = { color: 0.08, level: 0.25, listening: 0.12, thinking: 0.08 };

/** Moves the orb's look one frame toward what the companion is doing. */
export function easeTowardMood(look: OrbVisualInputs, state: CompanionState): void {
  const mood = moods[state.voiceState];
  // An idle companion in an open conversation shows the same faint ring as `watching`. From 0, the
  // first frame brings it to 0.12 * 0.35 = 0.042.
  const isAwaitingSpeech = state.voiceState === 'idle' && state.isInOpenConversation;
  easePalette(look, orbPaletteForVoiceState(state.voiceState), easing.color);
  // States that do not follow the audio aim for 0, so a leftover level fades instead of freezing.
  look.level = lerp(look.level, mood.followsAudio ? state.currentAudioPowerLevel : 0, easing.level);
  look.listening = lerp(look.listening, isAwaitingSpeech ? faintRing : mood.listening, easing.listening);
  look.thinking = lerp(look.thinking, mood.thinking, easing.thinking);
}
