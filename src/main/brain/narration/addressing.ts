export const comma = '[,，،]';
const stop = '[.!?…:;—–。！？：；।؟]';

const greetings = 'hey|hi|hello|hiya|thanks|thank you|good (?:morning|afternoon|evening|night)|(?:good)?bye';
/** These also stand before ordinary words, as in "sorry bill was late" and "the morning bill". */
const reactions =
  'okay|ok|alright|sure|sorry|yes|yeah|oh|morning|night|cheers|congrats|congratulations|well done|nice one|' +
  '(?:good|great|nice) (?:job|work)|good luck|welcome(?: back)?|happy birthday';

const clauseStart = String.raw`(?:^|${stop}|${comma}|[\]>\n]|\s-)\s*`;
const opensClausePattern = new RegExp(`${clauseStart}$`);
const greetingPattern = new RegExp(String.raw`\b(?:${greetings})$`, 'i');
const reactionPattern = new RegExp(`${clauseStart}(?:${reactions})$`, 'i');
/** The name after "your daughter," says who she is. */
const appositionPattern = new RegExp(String.raw`${clauseStart}(?:your|his|her|their) \p{L}+$`, 'iu');

const commaPattern = new RegExp(String.raw`^\s*${comma}`);
const closesClausePattern = new RegExp(String.raw`^\s*(?:$|${stop}|${comma}|</)|^\s+-`);
const listGoesOnPattern = /^\s*,\s*(?:\p{LC}+,?\s+)?(?:and|or)\s/iu;
const undecidedPattern = new RegExp(String.raw`^(?:['’]|\s*(?:<|${comma}\s*(?:\p{LC}+,?\s+)?\p{LC}*,?)?)$`, 'u');

/** The text around a name. The separator is the comma or the white space between `before` and the name. */
export type Surroundings = { before: string; separator: string; after: string };

/** Whether more text has to come before `isAddress` can tell. */
export function isUndecided({ after }: Surroundings): boolean {
  return undecidedPattern.test(after);
}

/** Whether the name speaks to someone. Any other use is part of the sentence, which makes no sense without it. */
export function isAddress({ before, separator, after }: Surroundings): boolean {
  const hasCommaBefore = commaPattern.test(separator);
  const closesClause = closesClausePattern.test(after);
  const isApposition = hasCommaBefore && commaPattern.test(after) && appositionPattern.test(before);
  if (separator && greetingPattern.test(before)) return closesClause || (!hasCommaBefore && /^\s/.test(after));
  if (listGoesOnPattern.test(after) || isApposition) return false;
  if (separator) return closesClause && (hasCommaBefore || reactionPattern.test(before));
  return opensClausePattern.test(before) && commaPattern.test(after);
}
