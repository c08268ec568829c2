const notNicknames = new Set(
  `a an the this that it its his her their my your our me him them you us we i and or but so if as at by for from in
  into of on to up with without when whenever while after before once until use uses using used call called name
  names something anything nothing everything someone anyone one any all no not never only just also very really is
  are was were be been being has have had do does did can could will would should may might what which who how why
  where he she they back out over again first last late early often sometimes always usually mostly then there here
  now today tomorrow tonight later soon next monday tuesday wednesday thursday friday saturday sunday`.split(/\s+/),
);

const owner = String.raw`(?:\w['’]s|\b(?:his|her|their|my))`;
/** The name is another person's after "the user's daughter", "a daughter who" and "her son's". */
const anotherPerson = String.raw`(?:${owner} (?!(?:\w+ )?name\b)(?:[\w-]+,? ){0,2}\w+,?|(?<!user) who) (?=goes|like)|${owner} \w+['’]s `;
const relatives = `daughter son child kid baby wife husband partner spouse girlfriend boyfriend fianc[eé]e? mother mom
  mum father dad sister brother aunt uncle niece nephew cousin friend roommate neighbou?r colleague coworker boss manager
  dog cat`.split(/\s+/);
/** Memory often leaves the owner out: "Daughter goes by", "has a son, Tom. He goes by". But not "is a father, goes by". */
const relative = String.raw`(?<!\bis an? )\b(?:grand|step)?(?:${relatives.join('|')})(?:['’]s|(?:,? (?!and )\w+){0,2}(?:[.;] (?:s?he|her|his))?,?) (?=goes|like|nickname)`;
const namingPhrase = /nickname(?: is|:)?|likes? (?:being|to be) called|address (?:him|her|them) as/;
const everydayPhrase = /calls? (?:him|her|them|me)|goes by/;
const nicknameCandidate = new RegExp(
  String.raw`\b(?<!${anotherPerson}|${relative})(?:${namingPhrase.source}|(${everydayPhrase.source}))(?=\s+(["'“])?([a-z][a-z'-]{1,20})( [a-z])?)`,
  'gi',
);

/** The nickname that remembered text gives the user, as it is written there. */
export function nicknameIn(memoryText: string | null | undefined): string | null {
  let guess: string | null = null;
  for (const [, everyday, quote, candidate = '', nextWord] of memoryText?.matchAll(nicknameCandidate) ?? []) {
    // The closing quote of 'Bear' reads as an apostrophe.
    const name = candidate.replace(/'+$/, '');
    if (notNicknames.has(name.toLowerCase())) continue;
    if (!everyday || quote || /^[A-Z]/.test(name)) return name;
    // "goes by sam" reads like "goes by train", so it gives way to anything plainer. "calls her mother daily" is out.
    if (!nextWord || /^goes/i.test(everyday)) guess ??= name;
  }
  return guess;
}
