const leadIns = [
  'u+[hm]+|h?m+|e+r+m?|[aeo]h|ugh|yeah(?= no)|well|ok|okay|so|hey|pavu|actually|please|sorry|thanks|thank you|but|just|hell|god',
  "absolutely|definitely|certainly|of course|probably|maybe|better|rather|let'?s",
  "i|i'd|i'm|we|you|it's|that's|the|user|answer|is|would|said|says|think|guess",
];
const refusals = [
  "n|no+|nope|nah|naw|nay|not|none|never|nevermind|negative|uh uh|nuh uh|don'?t|do not|wouldn'?t|shouldn'?t|can'?t|cannot",
  'stop|cancel|abort|wait|hold (?:on|off)|deny|denied|declined?|reject(?:ed)?|(?:skip|forget) (?:it|that)',
  '(?:leave|keep) (?:it|them|those|everything|(?:my|the) files)',
  'nein|nicht|non|não|nao|nee|nej|nei|nie|hayır|нет|не|ні|नहीं|لا',
];
/** These need no blank after them. */
const refusingSigns = 'いいえ|いや|だめ|ダメ|不|别|別|아니|👎|❌';

const plainNo = new RegExp(
  `^(?:(?:${leadIns.join('|')}) ){0,6}(?:(?:${refusals.join('|')})(?: |$)|${refusingSigns})`,
  'u',
);

/** "No", "um, please don't", "absolutely not". A yes that opens like one ("no problem") costs one more question. */
export function beginsWithPlainNo(text: string): boolean {
  const words = text
    .toLowerCase()
    .replaceAll('’', "'")
    .match(/[\p{L}\p{M}\p{N}]+(?:'\p{L}+)?|👎|❌/gu);
  return plainNo.test(words?.join(' ') ?? '');
}
