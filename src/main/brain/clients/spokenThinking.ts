type ThinkingOptions = {
  thinking?: { type: 'adaptive' | 'disabled' | 'between_tools' };
  output_config?: { effort: string };
};

let spokenThinkingLevel = 'off';

/** "off", or an effort level that is passed on unchanged. The desktop configuration sets it. */
export function setSpokenThinkingLevel(level?: string | null): void {
  spokenThinkingLevel = level ?? 'off';
}

/** Thinking delays the first spoken word, so with the level off each model gets the least that it accepts. */
export function spokenTurnThinking(model: string): ThinkingOptions {
  if (spokenThinkingLevel !== 'off') {
    if (/haiku-4-5|sonnet-4-5|opus-4-5|claude-3/.test(model)) return {};
    return { thinking: { type: 'adaptive' }, output_config: { effort: spokenThinkingLevel } };
  }
  if (/haiku-5-5|sonnet-5(?!-)/.test(model)) return { thinking: { type: 'disabled' } };
  if (/sonnet-5-5/.test(model)) return { thinking: { type: 'between_tools' } };
  if (/opus-5|fable|mythos/.test(model)) return { output_config: { effort: 'low' } };
  return {};
}
