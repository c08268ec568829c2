/*
 * Holds the words of the spoken tour and puts together the variants that depend on the situation.
 * The tour manager asks for a step's script when it introduces or celebrates the step, and takes
 * the loose lines for the portal, the settings box, skipped steps and the finale. The last
 * function lists the same texts for rendering ahead, built with the same helpers, so both sides
 * agree to the letter. A new line that is spoken elsewhere has to be added there too.
 */
import { type TourState, type TourStepId, tourStepOrder } from '@common/onboarding/tourState';
import type { TourLine } from './tourLine';

type SparkSuggestion = TourState['sparkSuggestion'];

interface TourStepScript {
  /**
   * The tuple guarantees a first line, which the tour manager takes apart from the rest to add the
   * greeting and the announcement.
   */
  intro: [TourLine, ...TourLine[]];
  reminder: TourLine;
  /** The usual wording first. */
  success: [string, ...string[]];
}

const tourGreeting = "[warmly] hey, i'm pavu. let me show you around. it'll take about two minutes.";
export const tourFinale = '[warmly] that’s the tour. hold control and option whenever you need me.';
export const skippedTourHello = "[warmly] hey, i'm pavu. hold control and option whenever you need me.";
export const portalOpenLine = '[delighted] you made it. ask me anything, then say bye when you’re done.';
const boxSparksLine =
  'this is your control center. on the left are your sparks, little helpers that work in the background.';
const boxSettingsLine = 'and behind the gear are your settings. voice, mic, memory, all of it.';

/**
 * Needs an entry for a step that can be skipped with a 'note', which is memory. Without one the
 * step would be passed over in silence.
 */
export const skipNotes: Partial<Record<TourStepId, string>> = {
  memory: "memory's paused right now, so let's skip that one. you can turn it on in settings.",
};

/**
 * The local wording is used when the brain support is 'local-only', and asks for something that
 * needs no search of the web.
 */
const sparkIntros: Record<SparkSuggestion, string> = {
  web: 'last one. give me a bigger job, like: can you put together a list of five good podcasts about design?',
  local: 'last one. give me a bigger job, like: make me a packing checklist for a weekend trip, as a file.',
};

/**
 * The phrase in a cue's "at" must occur in the text of its line, in any case. One that is not
 * found fires at the start, so rewording a line means checking its cues.
 */
const stepScripts: Record<TourStepId, TourStepScript> = {
  ask: {
    intro: [
      {
        text: "first, hold control and option, ask me what's on your screen, then let go.",
        cues: [{ action: 'pulse', at: 'hold control' }],
      },
    ],
    reminder: {
      text: "whenever you're ready: hold control and option, and just ask what's on your screen.",
      cues: [{ action: 'pulse', at: 'hold control' }],
    },
    success: ["that's really all it takes. hold, ask, let go.", "and that's all it takes: hold, ask, let go."],
  },
  point: {
    intro: [
      {
        text: '[playful] i can also show you things, right on your screen. like this.',
        cues: [{ action: 'point', at: 'like this' }],
      },
      {
        text: 'now you try: ask me where something is on your screen, like a button or a search box.',
        chainBeatMs: 750,
      },
    ],
    reminder: { text: 'try asking me where something is. a button, a menu, a search box, anything on your screen.' },
    success: ["[pleased] that's how i show you things.", "[pleased] and that's how i show you where things are."],
  },
  portal: {
    intro: [
      { text: "[playful] here's a fun one. watch my light.", cues: [{ action: 'circle', at: 'watch' }] },
      {
        text: "now you draw a few fast circles with your pointer, like that, and i'll step out of a portal to talk hands-free.",
        // Long enough for the loops to be finished.
        chainBeatMs: 950,
      },
    ],
    reminder: {
      text: 'circle your pointer quickly, two or three turns, all in one direction.',
      cues: [{ action: 'circle', at: 'circle your' }],
    },
    success: [
      "[warmly] see? the portal's yours whenever your hands are busy.",
      "[warmly] the portal's yours whenever your hands are busy.",
    ],
  },
  'control-center': {
    intro: [{ text: 'now click me. yes, the orb.', cues: [{ action: 'pulse', at: 'click me' }] }],
    reminder: { text: 'just click the orb, right here.', cues: [{ action: 'pulse', at: 'the orb' }] },
    success: [
      "close it whenever you like. it's always one click away.",
      "it's always one click away, so close it whenever you like.",
    ],
  },
  memory: {
    intro: [
      { text: 'i can remember things about you. tell me something, like: remember that i prefer short answers.' },
    ],
    reminder: { text: 'tell me one thing to remember. just start with: remember that…' },
    success: [
      '[warmly] and everything i remember lives in the memory window, in settings.',
      "[warmly] you'll find everything i remember in the memory window, in settings.",
    ],
  },
  spark: {
    intro: [{ text: sparkIntros.web }],
    reminder: { text: "ask me for a list or a small project, and i'll hand it to a spark." },
    success: [
      "[pleased] see that little orb next to me? that's a spark. it'll come back when it's done.",
      "[pleased] that little orb next to me is your spark. it'll come back when it's done.",
    ],
  },
};

export function stepScript(stepId: TourStepId, sparkSuggestion: SparkSuggestion): TourStepScript {
  const script = stepScripts[stepId];
  // Copies the script with another intro and leaves the shared table untouched. Reminder and
  // success lines are the same for both suggestions.
  return stepId === 'spark' ? { ...script, intro: [{ text: sparkIntros[sparkSuggestion] }] } : script;
}

/**
 * Greeting and intro become one line, so a cue's phrase is searched for in the greeting as well.
 * It must not contain "hold control", or the pulse of the first step would come too early.
 */
export function withGreeting(text: string): string {
  return `${tourGreeting} ${text}`;
}

export function boxCoachLine(areSparksOn: boolean): string {
  // The sparks come first, in the order of the cues "on the left" and "the gear". Both phrases
  // have to stay in these lines for the highlights to match the words.
  return areSparksOn ? `${boxSparksLine} ${boxSettingsLine}` : boxSettingsLine;
}

/** Everything that the tour can say, for rendering ahead. */
export function allTourLineTexts(areSparksOn: boolean): string[] {
  // Includes the coach line only for the given setting of the sparks, not for both.
  const looseLines = [tourFinale, skippedTourHello, portalOpenLine, boxCoachLine(areSparksOn)];
  // Goes through both suggestions, as either may be spoken. The steps other than spark yield the
  // same texts twice, and the Set at the end removes the repeats.
  const stepLines = (['web', 'local'] as const).flatMap((suggestion) =>
    tourStepOrder.flatMap((stepId) => {
      const { intro, reminder, success } = stepScript(stepId, suggestion);
      // Only a new tour greets, and it starts with ask, so that intro is listed both with the
      // greeting and without it, as a resumed tour says it.
      const introTexts = intro.flatMap(({ text }) => (stepId === 'ask' ? [text, withGreeting(text)] : text));
      return [...introTexts, reminder.text, ...success];
    }),
  );
  return [...new Set([...looseLines, ...Object.values(skipNotes), ...stepLines])];
}
