/*
 * Holds the wording for each problem the mic check can report, looked up by ProblemCard.
 */
import type { MicCheckProblem } from '@common/voice/micCheckState';

/**
 * The Record type makes a new problem a compile error until it has copy. With offersOthers the
 * card adds buttons for other microphones, which is why those details end in a colon.
 */
export const problemCopy: Record<MicCheckProblem, { title: string; detail: string; offersOthers?: true }> = {
  'no-permission': {
    title: "Pavu doesn't have the microphone yet",
    detail: 'Allow it on the permissions step, then come back here.',
  },
  silent: {
    title: "This mic isn't picking up any sound",
    detail: 'Is your laptop lid closed, or the mic muted? Try another input:',
    offersOthers: true,
  },
  'too-quiet': { title: 'Very faint', detail: 'Move closer to the mic, or pick another one:', offersOthers: true },
  'nothing-heard': { title: "Didn't catch anything", detail: 'Say the phrase a little louder, then pause for a beat.' },
  unclear: {
    title: "Heard you, but couldn't make out the words",
    detail: 'Try once more, a little closer and clearer.',
  },
  error: { title: "Couldn't open this mic", detail: 'Try again, or pick another input:', offersOthers: true },
};
