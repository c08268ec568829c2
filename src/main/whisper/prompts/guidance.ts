/*
 * Holds the fixed wording that steers the brain during a call. The lens, format and rule texts are
 * joined into the block that accompanies each turn, while a nudge prompt is sent as the request of
 * a single turn. The records are typed by lens, format and nudge, so a new member of one of those
 * unions does not compile until it has its text here.
 */
import type { WhisperNudge } from '@common/whisper/whisperSession';
import type { WhisperFormat, WhisperLens } from '@common/whisper/whisperSettings';

/**
 * Each text follows the opening sentences of the block in the same paragraph, so it has to read as
 * their continuation.
 */
export const lensGuidance: Record<WhisperLens, string> = {
  interview:
    'this is a job interview and the user is the candidate. reply as the user, in the first person, with one concrete ' +
    'example from their own life and work, taken from the memory block. tell it briefly: the situation, then what they ' +
    'did, then the result. no generic advice.',
  sales:
    'this is a sales call and the user is the seller. reply as them: open with what the buyer gains, address the ' +
    'objection directly, and close with one question that moves the deal forward.',
  client:
    'this is a client call and the user is the one who delivers. reply as them: clear, calm and concrete about what ' +
    'happens next and when. take ownership of a problem without apologizing over and over.',
  standup:
    'this is a team standup. reply as them: what they did yesterday, what comes today, and what blocks them, one line ' +
    'each. spell names and tickets the way the conversation does.',
  custom: 'this could be any call. reply as them, in the first person, in the tone of the conversation so far.',
};

/**
 * Each text comes right after "shape: " and is followed by `shapeRules`. The length limits are
 * requests to the model; the replies are not cut to them in code.
 */
export const formatShapes: Record<WhisperFormat, string> = {
  line: 'one line they can say as it is, under 25 words. put the two or three words to anchor on in **bold**.',
  bullets:
    'two to four short bullets, each starting with "- " and each a thing to say. the first bullet is the direct ' +
    'answer. in each bullet put the two or three anchor words in **bold**, and nothing else.',
  script:
    "a short spoken script in the user's own voice, four to six sentences, with a line break wherever they would " +
    'naturally pause. put the key phrase of each sentence in **bold**.',
};

/**
 * Applies to all three formats, which is why it is kept apart from them.
 */
export const shapeRules =
  'no preamble, no "sure", no recap of what you heard, nothing after the answer. write words they can say, not advice ' +
  'about what to say.';

/**
 * Overrides the chosen shape for coding questions: even with `line` selected, such an answer runs
 * to an approach, a code block, the complexity and an edge case.
 */
export const specialQuestions =
  'a coding question (write, implement, code, a function, an algorithm, a query) is answered like this whatever the ' +
  'shape asks: one line of approach they can say, then the code in a fenced block with its language, then time and ' +
  'space complexity in one line, then one edge case. a system design question gets the parts and how they talk to ' +
  'each other, then the one trade-off to mention.';

/**
 * The ending ", as me." matters to `WhisperManager.nudge`, which strips exactly that for the
 * panel: `push_back` is shown as "... with the reason." while the brain gets the whole text. An
 * ending worded differently would show up in the panel.
 */
export const nudgePrompts: Record<WhisperNudge, string> = {
  answer: 'answer the last thing they asked or raised, as me.',
  missed: 'what did they just say? the gist, one line.',
  follow_up: 'give me one sharp follow-up question to ask them now, and why in a few words.',
  push_back: 'give me a respectful pushback on what they just said, with the reason, as me.',
  shorter: 'same answer, half the length.',
  example: 'answer the last thing they asked with one specific real example from my own experience, as me.',
  numbers:
    'answer the last thing they asked with the actual numbers and facts from my memory and notes; say where each comes from.',
  code: 'give me the code for what they asked: one line of approach, the code in a fenced block, then time and space complexity and one edge case.',
  screen: "answer the last thing they asked using what's on my screen right now.",
};
