const notNicknames = new Set(
  `a an the this that it its his her their my your our me him them you us we i and or but so if as at by for from in
  into of on to up with without when whenever while after before once until use uses using used call called name
  names something anything nothing everything someone anyone one any all no not never only just also very really is
  are was were be been being has have had do does did can could will would should may might what which who how why
  where he she they back out over again first last late early often sometimes always usually mostly then there here
  now`.split(/\s+/),
);

/** What follows "call her" and "goes by" in their everyday sense. Taken for a nickname, it would be cut from speech. */
const everydayWords = new Set(
  `about regarding re asap today tomorrow tonight later soon next every each daily weekly monthly twice around right
  monday tuesday wednesday thursday friday saturday sunday mother father mom mum dad parents sister brother son
  daughter kids family wife husband partner grandma grandpa grandmother grandfather aunt uncle friend friends best
  boss manager team doctor dentist bank landlord lawyer dog cat train bus car bike bicycle tram metro subway taxi
  plane ferry boat foot`.split(/\s+/),
);

const namingPhrase = /nickname(?: is|:)?|likes? (?:being|to be) called|address (?:him|her|them) as/;
const everydayPhrase = /calls? (?:him|her|them|me)|goes by/;
const nicknameCandidate = new RegExp(
  String.raw`\b(?:${namingPhrase.source}|(${everydayPhrase.source}))(?=\s+["'“]?([a-z][a-z'-]{1,20}))`,
  'gi',
);

/** The nickname that remembered text gives the user, as it is written there. */
export function nicknameIn(memoryText: string | null | undefined): string | null {
  for (const [, afterEverydayPhrase, candidate = ''] of memoryText?.matchAll(nicknameCandidate) ?? []) {
    // The closing quote of 'Bear' reads as an apostrophe.
    const name = candidate.replace(/'+$/, '');
    const word = name.toLowerCase();
    if (!notNicknames.has(word) && !(afterEverydayPhrase && everydayWords.has(word))) return name;
  }
  return null;
}
