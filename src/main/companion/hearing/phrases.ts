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

const bye = '(?:good ?)?bye';
const farewell = anyOf(
  bye,
  'see you',
  "that(?:'s| is) all",
  'close|dismiss|go away',
  'never ?mind(?:(?: about)? that)?',
);
/** What may follow any goodbye word without becoming its object. */
const courtesy = anyOf(
  farewell,
  'pavu|please|thanks|thank you|cheers|(?:so|very) much|a lot|(?:for )?now|then',
  'yourself|(?:the|this) (?:portal|conversation)',
);
const partingWord = anyOf(
  courtesy,
  'buddy|mate|folks|guys|(?:for|from) me|i (?:had|have)|around|again',
  String.raw`(?:for |on )?(?:later|soon|tomorrow|tonight|\w+day)|(?:next|(?:for|in) (?:a|the|this)) \w+(?: being)?`,
);
/** Whatever comes after one of these belongs to it, and not to the goodbye word. */
const partingRemark = anyOf('thanks|thank you|have a|take care|and leave', "i (?:need|want)(?:ed)?|i'm (?:done|off)");
const opening = anyOf(farewell, "thanks,? that's all", 'never ?mind close it');
const goodbye = anyOf(
  String.raw`${bye}\b(?! (?:in|to|is|means)\b)`,
  String.raw`${opening}(?:[\s-]+${partingWord})*(?:\s*(?:$|[,.!?;:…–—])| ${partingRemark}\b)`,
);
/** What follows these is a request also after a hesitation, which recognizers write as a comma or a full stop. */
const leadsToRequest = String.raw`\b(?=(?:close|dismiss|never ?mind)\b)(?!(?:(?:it|${courtesy})\b\W*)+$)`;
/** A goodbye word with an object of its own ("close this tab", "that's all wrong") is a request. */
export const dismissalPattern = phrasePattern(
  String.raw`^(?!.*${leadsToRequest})(?:${shortGreeting}pavu[,.]?\s*)?${goodbye}`,
);

const endOfCall = anyOf('(?:stop|end) whisper(?:ing)?', "(?:the )?call'?s over", 'you can talk');
export const whisperStopPattern = phrasePattern(String.raw`^${endOfCall}\b`);
