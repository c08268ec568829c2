import email from '@dev/cloud/brain/demo/drawings/email.js?raw';
import engine from '@dev/cloud/brain/demo/drawings/engine.js?raw';
import webPage from '@dev/cloud/brain/demo/drawings/webPage.js?raw';
import { findScreenItem } from '@dev/cloud/brain/demo/screenItems';
import { draw, fault, toolCall } from '@dev/cloud/brain/replyParts';
import type { ReplyScript } from '@dev/cloud/brain/scriptedAnswer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import type { StandInCloud } from '@dev/cloud/standInCloud';

interface TurnKind {
  /** The brain's side, a reply for each round. */
  rounds: ReplyScript[];
  outcome: 'answered' | 'stopped' | 'failed';
  /** Asked through the shortcut and the microphone, not as text. */
  isSpoken?: boolean;
  /** Something that must come up in the overlay. */
  shows?: string;
  /** Cut short once Pavu has begun to answer. */
  interruption?: 'escape' | 'nextQuestion';
  /** Comes just before the question is complete. */
  breakCloud?(cloud: StandInCloud): unknown;
}

export const turnCount = 500;

const answer = 'a tall wading bird. it waits for fish.';
/** Longer than what a turn holds back, so that the voice has begun when the brain stalls. */
const longOpening = 'they stand very still in shallow water and wait. '.repeat(6);
const marks =
  "say('here is the price.'); circle({ x: 540, y: 330, w: 70, h: 24 }, { label: 'over' }); underline(find('14 to 16 May'));";
const pointAtSend: ReplyScript = (ask) => [
  'right here.',
  toolCall('point_at', { ref: findScreenItem(ask, 'Send')?.ref, label: 'send' }),
];

const plain: TurnKind = { rounds: [answer], outcome: 'answered' };
const spoken: TurnKind = { ...plain, isSpoken: true };
const pointing: TurnKind = { ...plain, rounds: [pointAtSend] };
const drawn = (program: string, shows: string): TurnKind => ({ ...plain, rounds: [draw(program)], shows });
const failing = (reply: ReplyScript): TurnKind => ({ rounds: [reply], outcome: 'failed' });
const cutShort = (reply: ReplyScript, interruption: TurnKind['interruption']): TurnKind => ({
  rounds: [reply],
  outcome: 'stopped',
  interruption,
});

const once = { times: 1 };

const faults: TurnKind[] = [
  failing(fault.status(503)),
  failing(['it is a', fault.cutOff()]),
  failing([draw(webPage), fault.cutOff()]),
  failing([longOpening, fault.streamError('overloaded_error')]),
  failing([longOpening, fault.endEarly()]),
  { ...plain, rounds: [toolCall('point_at', '{"ref": "#'), answer] },
  { ...plain, rounds: [draw("say('this never ends.'); for (;;) {}"), answer] },
  { ...plain, breakCloud: (cloud) => cloud.accounts.expireAccessTokens() },
  { ...plain, breakCloud: (cloud) => cloud.traffic.cutOff('POST /memory/recall', once) },
  { ...spoken, breakCloud: (cloud) => cloud.dropSockets() },
];

/** A voice that has failed is left to rest for minutes. These come late, or most of the run would go without it. */
const voiceFaults: Record<number, TurnKind> = {
  400: {
    ...plain,
    rounds: [longOpening],
    breakCloud: (cloud) => Object.assign(cloud.stateOf(cloudVoice), { liveFault: { kind: 'close', afterFlushes: 1 } }),
  },
  470: { ...plain, breakCloud: (cloud) => cloud.traffic.cutOff('POST /voice/speech', { ...once, afterBytes: 100 }) },
};

/** Turns count from 1, and every hundred is like the first. A model comes up in one of fifty: it is slow without a graphics card. */
export function kindOfTurn(turn: number): TurnKind {
  const round = Math.floor((turn - 1) / 10);
  const kinds = [
    plain,
    drawn(email, '[data-paper]'),
    pointing,
    cutShort([longOpening, fault.stall()], 'nextQuestion'),
    spoken,
    round % 5 === 0 ? drawn(engine, '[data-scene] canvas') : drawn(webPage, '[data-paper]'),
    cutShort([draw(webPage), fault.stall()], 'escape'),
    drawn(marks, '[data-ink]'),
    cutShort([longOpening, fault.stall()], 'escape'),
    voiceFaults[turn] ?? faults[round % faults.length],
  ];
  return kinds[(turn - 1) % kinds.length] ?? plain;
}
