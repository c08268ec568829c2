/*
 * Checks both halves of nickname handling: `nicknameIn`, which finds the name in remembered text,
 * and `NicknameLimiter`, which drops it from speech where it addresses the user too often. The
 * limiter gets its text in pieces, so most of its cases run over the cuts from `everyCutOf` and
 * must give the same result for each.
 */
import { everyCutOf } from '@dev/testing/cuts';
import { expect, it } from 'vitest';
import { nicknameIn } from './nicknameIn';
import { NicknameLimiter } from './nicknameLimiter';

// The boolean allows one address. With it, "sure, sam, here you go. thanks sam." keeps the first
// name and loses the second; without it both would go, along with the commas that set them off.
// Possessives and longer words such as "samples" stay, and "sam's" doesn't use up the allowance.
it.each<[string, boolean, string, string]>([
  ['Sam', true, 'sure, sam, here you go. thanks sam.', 'sure, sam, here you go. thanks.'],
  ['Sam', false, "hey sam, what's up", "hey, what's up"],
  ['Sam', false, 'okay. sam, look', 'okay. look'],
  ['Sam', false, 'sam, look', 'look'],
  ['Sam', false, 'thanks, sam , that  works 😀', 'thanks, that works 😀'],
  ['Sam', false, 'yes: sam, sam, go', 'yes: go'],
  ['Sam', false, 'samples for Samuel and sam\u00e9', 'samples for Samuel and sam\u00e9'],
  ['Sam', false, "that is sam's file, and sam’s too, sam.", "that is sam's file, and sam’s too."],
  ['Sam', true, "it's sam's turn, sam.", "it's sam's turn, sam."],
  ['James', false, "that is james' file", "that is james' file"],
  ['Zoë', false, 'well done, zoë!', 'well done!'],
  ['Sam', false, "hi sam how's it going? okay sam. [warm] sam, look", "hi how's it going? okay. [warm] look"],
  ['Sam', false, 'thanks, sam, and good luck, sam', 'thanks, and good luck'],
  ['Sam', false, '好的，Sam，我来看看。', '好的，我来看看。'],
  ['Bill', true, 'your electricity bill is due, bill.', 'your electricity bill is due, bill.'],
])('%s (allowed: %s): %j becomes %j wherever it is cut', (nickname, isAllowed, text, expected) => {
  for (const pieces of everyCutOf(text)) {
    const limiter = new NicknameLimiter(nickname, isAllowed);
    // `flush` gives out whatever `push` was still holding at the end, so the two together make up
    // the whole text.
    expect(pieces.map((piece) => limiter.push(piece)).join('') + limiter.flush()).toBe(expected);
    expect(limiter.usedThisTurn).toBe(isAllowed);
  }
});

// No address is allowed here, yet the text must come through unchanged, since the name is a list
// member, an ordinary word or a description, as in "your daughter, lily, has".
it.each([
  ['Lily', 'send the invite to lily or to her teacher?'],
  ['Lily', 'tom, lily, and anna are in. lily, anna and tom too. who is out? lily.'],
  ['Bill', 'your electricity bill is forty dollars. pay the bill, then rest. no bill.'],
  ['Bill', 'okay, bill number two is the morning bill. thanks, bill is paid. sorry bill was late.'],
  ['Lily', 'yes. your daughter, lily, has a recital.'],
  ['therapist', 'your therapist is at four'],
])('%s is not the one spoken to in %j', (nickname, text) => {
  for (const pieces of everyCutOf(text)) {
    const limiter = new NicknameLimiter(nickname, false);
    expect(pieces.map((piece) => limiter.push(piece)).join('') + limiter.flush()).toBe(text);
  }
});

// "sa" may still grow into "sam", and the comma before it would then go too, so both wait. Text
// that cannot belong to the name is released at once, to keep speech from lagging.
it.each([
  ['here it is, sa', 'here it is'],
  ['here it is. ', 'here it is. '],
  ['苍鹭是一种水鸟。它', '苍鹭是一种水鸟。它'],
])('holds back of %j only what may go with the name', (text, released) => {
  expect(new NicknameLimiter('Sam', false).push(text)).toBe(released);
});

// Null rows are mostly names that belong to relatives or pets. A lowercase word after "goes by" is
// only a guess, so "train" gives way to the later "Sam", while "likes being called boss" is plain
// enough to be taken in lowercase.
it.each([
  ['my nickname is "Bear"', 'Bear'],
  ["Nickname: 'Bear'", 'Bear'],
  ['she calls me back often', null],
  ['call him when ready; he goes by Sam', 'Sam'],
  ['likes to be called Mary-Jo.', 'Mary-Jo'],
  ['calls her therapist on Tuesdays, and should call him tomorrow', null],
  ['goes by train\nThe user goes by Sam', 'Sam'],
  ["The user's daughter goes by Lily. Her son's nickname is Bo. Has a dog who goes by Rex.", null],
  ["User's wife, Elizabeth, goes by Liz. The user's 8-year-old daughter now goes by Lily.", null],
  ["Daughter goes by Lily\nSon Thomas likes to be called Tom\nWife's nickname is Liz", null],
  ['The user has a daughter. She goes by Lily. Younger brother, Robert, goes by Bob', null],
  ['Has a daughter\nGoes by Sam', 'Sam'],
  ['Robin has a son and goes by Rob', 'Rob'],
  ['The user is a father, goes by Sam', 'Sam'],
  ['Wife calls him Bear', 'Bear'],
  ["The user's name is William, goes by Bill", 'Bill'],
  ["The user's friends call him Bear", 'Bear'],
  ["The user's nickname is Bear", 'Bear'],
  ['call them about it, and call me bear', 'bear'],
  ['likes being called boss', 'boss'],
  [undefined, null],
])('finds in %j the nickname %j', (text, nickname) => {
  expect(nicknameIn(text)).toBe(nickname);
});
