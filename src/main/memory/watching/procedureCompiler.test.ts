/*
 * Feeds literal data straight into the functions that turn a demonstration into a taught procedure
 * and back, and compares the results. An event list becomes a log, a screenshot count becomes a
 * choice of indexes, a JSON answer becomes a procedure with its header, and a request is matched
 * against saved procedures. The wording is pinned exactly, so rephrasing the log or the header
 * fails here.
 */
import { describe, expect, it } from 'vitest';
import { chooseCaptureIndexes } from './compileDemonstration';
import { formatProcedureSteps, parseCompiledProcedure } from './compiledProcedure';
import type { ClickEvent, DemonstrationEvent } from './demonstration';
import { formatDemonstrationLog } from './demonstrationLog';
import { isRequestForTaughtProcedure } from './taughtProcedures';

const startedAt = new Date(2020, 2, 5).getTime();
/**
 * Puts prose and a code fence around the JSON, so each answer built here also has to be found
 * inside other text.
 */
const compiled = (answer: object) => parseCompiledProcedure(`sure:\n\`\`\`\n${JSON.stringify(answer)}\n\`\`\``);

it('logs each event, and the long waits after an action', () => {
  const at = (seconds: number) => ({ at: startedAt + seconds * 1000, appName: 'Mail' });
  const click: ClickEvent = {
    kind: 'click',
    ...at(0),
    button: 'left',
    clicks: 1,
    modifiers: [],
    target: null,
    nearby: [],
    captureIndex: null,
  };
  const typed = {
    kind: 'typed',
    text: 'report',
    fieldValue: 'report',
    fieldLabel: 'Subject',
    isSecret: false,
  } as const;
  const events: DemonstrationEvent[] = [
    { kind: 'app', ...at(0) },
    { ...click, ...at(3), target: 'New (button)', nearby: ['Inbox', 'Reply'], captureIndex: 1 },
    { kind: 'said', ...at(5), text: 'now the subject' },
    { ...typed, ...at(7) },
    { ...typed, ...at(20), fieldLabel: null, fieldValue: 'Re: report' },
    { ...typed, ...at(21), isSecret: true, fieldLabel: null },
    { ...typed, ...at(21), text: null },
    { ...click, ...at(22), button: 'right', modifiers: ['cmd', 'shift'] },
    { kind: 'key', ...at(25.9), key: 'down', count: 3, appName: null },
    { kind: 'scroll', ...at(26), direction: 'up' },
    { kind: 'shortcut', ...at(61), keys: 'cmd+d' },
  ];
  const demonstration = { startedAt, endedAt: startedAt + 70_400, titleHint: 'send it', events, captures: [] };

  // Speech does not end a wait: the four seconds run from the click at 3 to the typing at 7, past
  // the words at 5. The longer gaps after the typing at 7 and the scroll at 26 get no such line.
  // Times round to the nearest second, 25.9 to 00:26, and captureIndex 1 reads as screenshot 2.
  expect(formatDemonstrationLog(demonstration)).toBe(`recorded Mar 5, 2020, 70 seconds
the user called it: "send it"

00:00 switched to Mail
00:03 click on "New (button)" in Mail; nearby text: "Inbox", "Reply" [screenshot 2]
00:03 (waited 4 seconds before the next action)
00:05 the user said: "now the subject"
00:07 typed "report" into the "Subject" field in Mail
00:20 typed "report" in Mail; the field then read "Re: report"
00:21 typed a password into a secure field (never recorded)
00:21 typed something in Mail (not recorded, since it may have been a password)
00:22 right-click on something without text (an icon or empty area) with cmd+shift held in Mail
00:26 pressed down 3 times
00:26 scrolled up in Mail
01:01 pressed cmd+d in Mail`);
});

it.each([
  [3, [0, 1, 2]],
  [15, [0, 1, 2, 3, 4, 5, 6, 8, 9, 10, 11, 12, 13, 14]],
  [40, [0, 1, 4, 8, 11, 14, 18, 21, 25, 28, 31, 35, 38, 39]],
])('spreads its choice over %i screenshots', (count, indexes) => {
  // Three are all kept, while 15 and 40 both come down to fourteen. The first two and last two
  // stay in either case, and the 40 leave gaps of three or four in between.
  expect(chooseCaptureIndexes(count)).toEqual(indexes);
});

describe("the compiler's answer", () => {
  it('loses its bad fields one by one, and is saved under its header', () => {
    // The blank alias and the number are dropped first, and only then does the limit of four cut
    // off "e". A default that is not text costs "to" its default but not its place, while a
    // parameter without a name goes entirely.
    const procedure = compiled({
      title: ' send the report ',
      app: 7,
      aliases: ['a', ' ', 'b', 3, 'c', 'd', 'e'],
      parameters: [
        { name: 'week', meaning: 'which week', default: 'this week' },
        { name: 'to', default: 5 },
        { meaning: 'x' },
      ],
      steps: '1. send it',
    });

    expect(procedure).toMatchObject({ app: null, confirmation: "got it. i'll call that send the report." });
    expect(formatProcedureSteps(procedure, startedAt)).toBe(
      'taught by the user on Mar 5, 2020: do it right away when they say "send the report" or "a" or "b" or "c" or "d".' +
        ' parameters: {week} = which week (default this week); {to}.\n1. send it',
    );
    // The limit of 1500 characters covers the header and the ellipsis too. The s flag lets the dot
    // match the line break after the header.
    expect(formatProcedureSteps({ ...procedure, steps: 'x'.repeat(1600) }, startedAt)).toMatch(/^.{1499}…$/s);
  });

  it('fails without an object, a title or steps', () => {
    expect(() => parseCompiledProcedure('} sorry {')).toThrow('without a JSON object');
    expect(() => compiled({ title: 'ab', steps: '1. send it' })).toThrow('left out the title or the steps');
    expect(() => compiled({ title: 'send it', steps: ['1. send it'] })).toThrow('left out the title or the steps');
  });
});

it.each([
  ['send the report to maya today', true],
  ['do the weekly one', true],
  ['friday numbers', true],
  ['weekly shopping', false],
  ['please do it again', false],
  ['water plants', false],
])('tells whether "%s" asks for a taught procedure', (words, isRequest) => {
  const procedure = { id: 'p_1', appName: null, updatedAt: 0 };
  // "friday numbers" stands only in the first procedure's header, which counts, and "water plants"
  // in one of its numbered steps, which does not. The second procedure has that very title, but
  // without the "taught by the user" header it is no match either.
  const procedures = [
    {
      ...procedure,
      title: 'send the weekly report',
      steps: 'taught by the user: say "friday numbers".\n1. click "water plants"',
    },
    { ...procedure, title: 'water plants', steps: '1. pour' },
  ];
  expect(isRequestForTaughtProcedure(words, procedures)).toBe(isRequest);
});
