import { everyCutOf } from '@dev/testing/cuts';
import { expect, it } from 'vitest';
import { nicknameIn } from './nicknameIn';
import { NicknameLimiter } from './nicknameLimiter';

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
])('%s (allowed: %s): %j becomes %j wherever it is cut', (nickname, isAllowed, text, expected) => {
  for (const pieces of everyCutOf(text)) {
    const limiter = new NicknameLimiter(nickname, isAllowed);
    expect(pieces.map((piece) => limiter.push(piece)).join('') + limiter.flush()).toBe(expected);
    expect(limiter.usedThisTurn).toBe(isAllowed);
  }
});

it('holds back only the word being written', () => {
  expect(new NicknameLimiter('Sam', false).push('here it is, alm')).toBe('here it is');
});

it.each([
  ['my nickname is "Bear"', 'Bear'],
  ["Nickname: 'Bear'", 'Bear'],
  ['she calls me back often', null],
  ['call him when ready; he goes by Sam', 'Sam'],
  ['likes to be called Mary-Jo.', 'Mary-Jo'],
  ['calls her mother on sundays, goes by train, and should call him tomorrow', null],
  ['call them about it, and call me bear', 'bear'],
  ['likes being called boss', 'boss'],
  [undefined, null],
])('finds in %j the nickname %j', (text, nickname) => {
  expect(nicknameIn(text)).toBe(nickname);
});
