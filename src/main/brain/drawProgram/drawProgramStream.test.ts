/*
 * Checks how a draw program is split into beats while its JSON is still arriving. The tests record
 * the say and run callbacks in order as plain strings, which makes the sequence itself part of
 * each expectation. A program handed over whole sets the reference, and the same program streamed
 * in pieces must raise exactly the same list. The decoder beneath is also tested on its own.
 */
import { everyCutOf } from '@dev/testing/cuts';
import { describe, expect, it } from 'vitest';
import { DrawProgramStream } from './drawProgramStream';
import { ProgramDecoder } from './programDecoder';

function recordedStream() {
  const raised: string[] = [];
  const stream = new DrawProgramStream({
    onSay: (index, text) => raised.push(`say ${index}: ${text}`),
    onBeat: ({ index, code }) => raised.push(`run ${index}: ${code.trim()}`),
  });
  return { stream, raised };
}

/**
 * Each push carries the whole text so far, as `DrawProgramStream` requires, not only the newest
 * piece.
 */
function raisedFor(program: string, pieces: string[] = []): string[] {
  const { stream, raised } = recordedStream();
  let partialJSON = '';
  for (const piece of pieces) {
    partialJSON += piece;
    stream.push(partialJSON);
  }
  stream.finish(program);
  return raised;
}

/** With a dollar sign written as § so that these programs are not taken for templates of the test. */
const substitution = (text: string) => text.replaceAll('§', '$');

describe('wherever the input is cut', () => {
  it.each<[string, string, string[]]>([
    [
      'lines and their code',
      'const p = paper()\nsay("a \\"café\\" 😀")  ;p.node()\nsay\n( \' two \' );say(`three\nlines`)\nfollowups([])',
      [
        'run 0: const p = paper()',
        'say 1: a "café" 😀',
        'run 1: p.node()',
        'say 2: two',
        'run 2: ',
        'say 3: three\nlines',
        'run 3: followups([])',
      ],
    ],
    [
      'a name that begins with say',
      'say("one")\nsayings = 2\nsay \n= 3\nbox(sayings)\nsay("two")',
      ['run 0: ', 'say 1: one', 'run 1: sayings = 2\nsay \n= 3\nbox(sayings)', 'say 2: two', 'run 2: '],
    ],
    [
      'computed lines',
      substitution('say(line)\nsay("a" + b)\nsay(`§{ {a: 1}.a }`)\nsay(" ")\nbox()'),
      [
        'run 0: ',
        'run 1: say(line)',
        'run 2: say("a" + b)',
        substitution('run 3: say(`§{ {a: 1}.a }`)'),
        'run 4: box()',
      ],
    ],
    ['escapes', String.raw`say("\u{1F600}\x41\u00e9\n\q${'\\\n'}.")`, ['run 0: ', 'say 1: 😀Aé\nq.', 'run 1: ']],
    ['a line after a block', 'if (a) { b() } say("x")', ['run 0: if (a) { b() }', 'say 1: x', 'run 1: ']],
    [
      'a division and a regular expression',
      'a = b / 2; c = /[/(\']/g\nsay("x")',
      ["run 0: a = b / 2; c = /[/(']/g", 'say 1: x', 'run 1: '],
    ],
    ['a string that never closes', 'say("open\nsay("next")', ['run 0: ', 'run 1: say("open\nsay("next")']],
  ])('%s give the same beats', (_, program, expected) => {
    const json = JSON.stringify({ program }).replace(
      /[^ -~]/g,
      (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
    );
    expect(raisedFor(program)).toEqual(expected);
    for (const pieces of everyCutOf(json)) expect(raisedFor('', pieces)).toEqual(expected);
  });
});

// In each program the say is not a statement of its own at the top level: it is a method, part of
// an unfinished expression, or inside a block, template, comment, regular expression or string.
// The whole source must stay in beat 0.
it.each([
  'voice.\nsay("x")',
  'return say("x")',
  'const a =\nsay("x")',
  'a +\nsay("x")',
  'for (const a of b) {\nsay("x")\n}',
  substitution('`§{\nsay("x")}\nsay("y")`'),
  '// say("x")\n/*\nsay("y") */',
  'a = /;say("x")/',
  '";say(\'x\')"',
])('finds no beat in %j', (program) => {
  expect(raisedFor(program)).toEqual([`run 0: ${program}`]);
});

it('says a line before its code has arrived, and runs the last beat only at the finish', () => {
  const { stream, raised } = recordedStream();
  stream.push('{"program": "paper()\\nsay(\'hi\')');
  // The second say call closes beat 0, so that one runs. Beat 1 can already be spoken, but more
  // code may still join it.
  expect(raised).toEqual(['run 0: paper()', 'say 1: hi']);

  stream.push('{"program": "paper()\\nsay(\'hi\')\\nbox()"}');
  expect(raised).toHaveLength(2);
  // 'short' has fewer characters than the streamed program, so the streamed one is kept. The
  // second finish comes too late to change anything.
  stream.finish('short');
  stream.finish("paper()\nsay('hi')\nbox()\nsay('too late')");
  expect(raised.slice(2)).toEqual(['run 1: box()']);
});

it('decodes afresh when the text does not continue the last', () => {
  const decoder = new ProgramDecoder();
  expect(decoder.read('{"program":"ab", "x":"c"}')).toEqual({ program: 'ab', isClosed: true });
  // This text does not begin with the previous one, so the old result is dropped, and no program
  // value has begun yet.
  expect(decoder.read('{"prog')).toBeNull();
  // The lone backslash waits for the rest of its escape and is left out of the program until then.
  expect(decoder.read('{"program" : "z\\')).toEqual({ program: 'z', isClosed: false });
});
