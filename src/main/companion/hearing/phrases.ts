/** Recognizers write the apostrophe either way. */
function phrasePattern(source: string): RegExp {
  return new RegExp(source.replaceAll("'", "['’]"), 'i');
}

const anyOf = (...phrases: string[]) => `(?:${phrases.join('|')})`;

const greeting = String.raw`(?:(?:hey|ok|okay|hi|yo|hello)[,\s]+)?`;
const shortGreeting = String.raw`(?:(?:hey|ok|okay)[,\s]+)?`;

export const bareWakeWordPattern = phrasePattern(String.raw`^${greeting}pavu[.,!?\s]*$`);

const checkIn = anyOf(
  'are you (?:there|here|hearing(?: me)?|listening|done)',
  'are you still (?:there|here|working|on it|going|doing it)',
  '(?:you|still) there',
  '(?:can|do) you hear me',
  "what(?:'s| is) (?:happening|going on)",
  "how(?:'s| is) it going",
  'is it (?:done|working)',
  'did it work',
  'hello|hi|status|anything',
);
export const checkInPattern = phrasePattern(String.raw`^${greeting}(?:pavu[.,!?\s]*)?${checkIn}[.!?\s]*$`);

const complaint = anyOf(
  "that(?:'s| was| is) (?:wrong|bad|not (?:right|it|what i (?:asked|meant|said)))",
  'wrong answer',
  'not what i asked(?: for)?',
  'you got that wrong',
);
export const thatWasWrongPattern = phrasePattern(String.raw`^${shortGreeting}(?:pavu[,.]?\s*)?${complaint}[.!]*$`);

const farewell = anyOf(
  '(?:good ?)?bye',
  'see you',
  "that(?:'s| is) all",
  "thanks,? that's all",
  'close|dismiss|go away',
  'never ?mind',
);
export const dismissalPattern = phrasePattern(String.raw`^(?:${shortGreeting}pavu[,.]?\s*)?${farewell}\b`);

const endOfCall = anyOf('(?:stop|end) whisper(?:ing)?', "(?:the )?call'?s over", 'you can talk');
export const whisperStopPattern = phrasePattern(String.raw`^${endOfCall}\b`);
