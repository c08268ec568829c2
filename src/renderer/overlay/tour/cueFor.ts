/*
 * Picks the chip's wording. The stage is checked first, so a celebration or an open box overrides
 * the step's own cue.
 */
import type { TourState, TourStepId } from '@common/onboarding/tourState';

/** What to do now, in a few words. The shortcut's name is shown as key caps. */
export function cueFor(stepId: TourStepId, { stage, sparkSuggestion }: TourState, isAsking: boolean): string {
  if (stage === 'celebrating') return 'Nice, that’s it!';
  if (stage === 'portal-open') return 'Ask, then say “bye”';
  if (stage === 'box-sparks') return 'Your sparks live here';
  if (stage === 'box-settings') return 'Settings live here';
  // isAsking alters just the "ask" cue and sparkSuggestion just the "spark" one. TourChip passes
  // the result through localizeShortcutPhrase, so the shortcut is written out in words here.
  const waitingCues: Record<TourStepId, string> = {
    ask: isAsking ? 'Ask, then let go' : 'Hold Control + Option and ask',
    point: 'Ask where something is',
    portal: 'Draw fast circles',
    'control-center': 'Click the orb',
    memory: 'Tell Pavu something to remember',
    spark: sparkSuggestion === 'local' ? 'Ask for a checklist file' : 'Ask for a list of podcasts',
  };
  return waitingCues[stepId];
}
