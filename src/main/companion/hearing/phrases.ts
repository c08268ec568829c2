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
  'never ?mind(?: close it| that)?',
);
/** What may follow a goodbye word without becoming its object. */
const partingWord = anyOf(
  farewell,
  'pavu|please|thanks|thank you|cheers|(?:so|very) much|a lot',
  'now|then|later|soon|tomorrow|tonight|next time|around|again',
  'for (?:now|today|tonight|the (?:day|moment|help))|from me|i (?:need(?:ed)?|want(?:ed)?|had|have)',
  'yourself|(?:the|this) (?:portal|conversation)',
);
const endOfClause = String.raw`\s*(?:$|[,.!?;:…–—])`;
const closingSomething = String.raw`\b(?:close|dismiss)\s+(?!(?:it|${partingWord})\b)\w`;
/** A goodbye word with an object of its own ("close this tab", "that's all wrong") is a request. */
export const dismissalPattern = phrasePattern(
  String.raw`^(?!.*${closingSomething})(?:${shortGreeting}pavu[,.]?\s*)?${farewell}(?:[\s-]+${partingWord})*${endOfClause}`,
);

const endOfCall = anyOf('(?:stop|end) whisper(?:ing)?', "(?:the )?call'?s over", 'you can talk');
export const whisperStopPattern = phrasePattern(String.raw`^${endOfCall}\b`);
