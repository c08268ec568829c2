/*
 * Holds the wording of watching for three audiences: lines spoken to the user, captions shown on
 * screen, and results that the brain reads after calling its tool. WatchingFlow looks up captions
 * and busy results by its current phase, so the keys watching and compiling have to stay equal to
 * the phase names.
 */
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';

export const watchingLines = {
  // With the title "file expenses" it says "okay, show me file expenses."; with null it says
  // "okay, go ahead." Both go on to name the phrase that ends the demonstration.
  start: (title: string | null) => `okay, ${title ? `show me ${title}` : 'go ahead'}. say that's it when you're done.`,
  memoryPaused: "i can't remember anything right now, so i can't learn this. turn memory back on first.",
  oneMoreMinute: "one more minute, then i'll save what i've seen.",
  cancelled: 'okay, forgotten.',
  nothingDone: "i didn't see you do anything, so there's nothing to save. say watch this when you're ready to show me.",
  failed: "i watched, but i couldn't write it down just now. want to show me again?",
};

/**
 * There is no entry for idle, so the caller rules that phase out before the lookup.
 */
export const watchingCaptions = {
  watching: `watching · say "that's it" when you're done`,
  compiling: 'writing it down…',
};

/** What the brain reads when it asks to start watching. */
export const watchingResults = {
  signedOut: toolError('The user is signed out, so nothing can be learned.'),
  watching: toolError(`Pavu is already watching. Tell the user to carry on and say "that's it" when done.`),
  compiling: toolError('Pavu is still writing down the last demonstration. Ask the user to wait a moment.'),
  memoryPaused: toolError(
    'Memory is paused, so nothing can be learned. Tell the user to turn memory back on first, in a few words.',
  ),
  noBrain: toolError('There is no brain to write the procedure with.'),
  started: {
    text: `Pavu is watching now and listening hands-free; nothing the user says is a question until they say "that's it". If you already spoke, end your turn and say nothing more. Otherwise say one short line: they can go ahead, and should say "that's it" when they're done.`,
  },
} satisfies Record<string, ToolResult>;
