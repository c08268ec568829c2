import type { CloudWay, UserState } from '../frame/cloudStore';
import type { BrainAsk } from './brainAsk';
import { demoAnswers } from './demo/demoAnswers';
import { fault, partsOf, type ReplyPart } from './replyParts';
import { isAnswerTo, play, playRound, type ReplyScript, type ScriptedAnswer } from './scriptedAnswer';
import type { Pace } from './streamReply';

const maximumRemembered = 200;
const addKeyLine =
  'i need a brain of your own here, so add your anthropic or openai key in my settings and pick it as my brain.';

/** A request is answered from the queue, else by the newest answer that a test gave, else by the demo's. */
class StandInBrain {
  readonly asked: BrainAsk[] = [];
  readonly pace: Pace = { pieceLength: 24, pieceDelayMs: 0 };
  private readonly queue: ReplyScript[] = [];
  private readonly answers = [...demoAnswers];

  constructor(private readonly way: CloudWay) {}

  /** The next requests get these replies, one each and exactly as written, whatever they ask. */
  willReply(...replies: ReplyScript[]): void {
    this.queue.push(...replies);
  }

  /** Every turn that fits gets these rounds. */
  answer(when: ScriptedAnswer['when'], ...rounds: ReplyScript[]): void {
    this.answers.unshift({ when, rounds });
  }

  replyTo(ask: BrainAsk): ReplyPart[] {
    // The answer to background work is stored, so a made-up one would do harm.
    const fallback =
      ask.purpose === 'background' ? fault.status(422, 'NO_BRAIN', 'No model stands behind this') : addKeyLine;
    if (this.way === 'personal') return partsOf(fallback);

    if (this.asked.push(ask) > maximumRemembered) this.asked.shift();
    const queued = this.queue.shift();
    if (queued !== undefined) return play(queued, ask);
    const answer = this.answers.find((candidate) => isAnswerTo(candidate, ask));
    return answer ? playRound(answer, ask) : partsOf(fallback);
  }
}

export const standInBrain: UserState<StandInBrain> = { name: 'brain', initial: (way) => new StandInBrain(way) };
