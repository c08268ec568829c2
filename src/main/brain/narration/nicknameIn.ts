const notNicknames = new Set(
  `a an the this that it its his her their my your our me him them you us we i and or but so if as at by for from in
  into of on to up with without when whenever while after before once until use uses using used call called name
  names something anything nothing everything someone anyone one any all no not never only just also very really is
  are was were be been being has have had do does did can could will would should may might what which who how why
  where he she they back out over again first last late early often sometimes always usually mostly then there here
  now`.split(/\s+/),
);

const nicknameCandidate =
  /\b(?:nickname(?: is|:)?|likes? (?:being|to be) called|calls? (?:him|her|them|me)|address (?:him|her|them) as|goes by)(?=\s+["'“]?([a-z][a-z'-]{1,20}))/gi;

/** The nickname that remembered text gives the user, as it is written there. */
export function nicknameIn(memoryText: string | null | undefined): string | null {
  for (const [, candidate = ''] of memoryText?.matchAll(nicknameCandidate) ?? []) {
    // The closing quote of 'Bear' reads as an apostrophe.
    const word = candidate.replace(/'+$/, '');
    if (!notNicknames.has(word.toLowerCase())) return word;
  }
  return null;
}
