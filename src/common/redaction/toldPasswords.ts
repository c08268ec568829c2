import { functionWords } from './ordinaryWords';
import { secretAt } from './secretAt';

// Every repetition here is bounded, so the work for each mention of a password is too.
const kind = /\b(?:pass ?(?:word|code|phrase)|(pin)(?: code| number)?)\b/;
/** After any other word the talk is of something else: a "password manager", the "pin layout". */
const asideOpener =
  /(?:for|to|on|of|at|in|from|with|by|over|used|that|which|i|we|you|he|she|they|here|there|now|right|these|today|still|again|really|actually|currently|though)\b/;
const wordWithinSentence = /[^\s,;:!?]{1,60}(?<!(?<!\b(?:st|dr|mrs?|ms))\.)/;
/** "for Netflix", "that I use at work", "(Netflix)", or nothing. */
const aside = new RegExp(
  String.raw`,?\s{1,4}${asideOpener.source}(?:,?\s{1,4}${wordWithinSentence.source}){0,7}?,?| \([^()\n]{1,60}\)|,|`,
);
const verb = /\s{1,4}(?:is|was)\b[:,]?| it['’]s|(?<=word|code|phrase|pin|number)['’]s/;
const changing = /\b(?:changed?|(?:re)?set) [^.,;!?\n]{1,60}/;
const link = new RegExp(
  String.raw`(?:${verb.source})(?: now| just| still| actually| currently| u[hm],?)?\s{1,4}|(?<=${changing.source}) to | ?[:=]\s{0,4}| (?=\d \d \d \d)`,
);
const mention = new RegExp(`${kind.source}(?=(${aside.source})(${link.source}))`, 'gi');

const newClause =
  /\b(?:and(?! \S+$| [A-Z][a-z]\S* [A-Z]\S*$)|but|or|because|if|when|while|so|unless|since|as|than|then|where|whether|until)\b/;
const anyPassword = /\b(?:a|any|each|every) $/i;
const clauseStart =
  /^|[.,;:!?"“(\n]|\b(?:that|and|but|so|(?<!to )remember|note|know|think|me|told you|btw|ok|okay|yes|yeah|well|um|uh|also|hey|pavu|way)/;
/** "Remember that my new" before the password, but not "resetting my" or "the trouble with the". */
const subjectOpening = new RegExp(
  String.raw`(?:${clauseStart.source})\s?(?:(?:my|our|the|his|her|their|\w+['’]s)(?: [\w'’-]+){0,3} )?$`,
  'i',
);
/** Of "the password on the sticker" people say how it looks. */
const placeOrPair = /^ (?:in|on) th|\band\b/i;
const figureOfSpeech = /^ to (?:\S+ )?(?:heart|soul|life|love|success|happiness)$|^ of the (?:day|week)$/;
const owner = /\b(?:my|our|user['’]s) (?:\w+ )?$/i;
/** A PIN is used or chosen; a pin is bought, worn or dropped. */
const storyOfPin = /^,? (?:that|which|I|we|you|he|she|they)\b(?!.*\b(?:use|set|cho|pick|need|enter|type|gave|sent))/;
/** But not the verb of "4711 write it down". */
const wordAfterNumber = /^\d+ ([a-z]+)(?![\w'’]| (?:it|that|this)\b)/i;
const lookedBehind = 80;
const lookedAhead = 200;

/** Replaces each "password for Netflix is Tulip42", and leaves "password for Netflix is on the fridge" alone. */
export function replaceToldPasswords(text: string, replacement: string): string {
  const restOfWord = /\S*/y;
  let replaced = '';
  let copiedUpTo = 0;
  for (const { index, 0: named, 1: pin, 2: between = '', 3: linking = '' } of text.matchAll(mention)) {
    const opening = text.slice(Math.max(0, index - lookedBehind), index);
    if (index < copiedUpTo || newClause.test(between) || anyPassword.test(opening)) continue;
    const start = index + named.length + between.length + linking.length;
    const stated = text.slice(start, start + lookedAhead);
    if (named === 'pin' && isOtherPin(opening, between, stated)) continue;
    const widestForm = isStatedOutright(opening, between, linking) ? 'plainWords' : 'mixedWord';
    const secret = secretAt(stated, pin ? 'digits' : widestForm);
    if (!secret) continue;
    replaced += text.slice(copiedUpTo, index) + replacement;
    restOfWord.lastIndex = start + secret.length;
    restOfWord.test(text);
    copiedUpTo = restOfWord.lastIndex;
  }
  return replaced + text.slice(copiedUpTo);
}

/** Plain words could be anything, so they count only where the sentence sets out to say what the password is. */
function isStatedOutright(opening: string, between: string, linking: string): boolean {
  const mayBePossessive = /^['’]s/.test(linking) && !/\b(?:my|our) /i.test(opening);
  const isOfOtherThings = placeOrPair.test(between) || figureOfSpeech.test(between);
  return subjectOpening.test(opening) && !isOfOtherThings && !mayBePossessive && !/was|to/i.test(linking);
}

/** A brooch or a mark on a map, whose number belongs to the next word: "2019 vintage", "1200 Main Street". */
function isOtherPin(opening: string, between: string, stated: string): boolean {
  if (owner.test(opening)) return false;
  const nextWord = wordAfterNumber.exec(stated)?.[1];
  return storyOfPin.test(between) || (nextWord !== undefined && !functionWords.has(nextWord.toLowerCase()));
}
