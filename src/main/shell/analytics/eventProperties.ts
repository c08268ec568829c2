import type { BrainId } from '@common/brain/brainState';

export interface TurnCompletedProperties {
  trigger: 'push_to_talk' | 'open_conversation' | 'follow_up' | 'nudge' | 'phone' | 'whisper';
  outcome: 'answered' | 'silent' | 'stopped' | 'failed';
  failure: string | null;
  brain: BrainId;
  /** Each once, in the order first used. */
  tools: string[];
  rounds: number;
  is_action: boolean;
  explain_steps: number;
  question_characters: number;
  response_characters: number;
}

export interface WatchingProperties {
  outcome: 'started' | 'saved' | 'failed' | 'cancelled';
  trigger: 'tool' | 'push_to_talk' | 'open_conversation';
  duration_seconds?: number;
  clicks?: number;
  narration_lines?: number;
}

export interface SparkSpawnedProperties {
  brain_kind: BrainId;
  use_screen_context: boolean;
  has_role: boolean;
}
