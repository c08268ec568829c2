import type { BrainAsk } from '../brainAsk';
import { draw } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';
import cache from './drawings/cache.js?raw';
import doubling from './drawings/doubling.js?raw';
import email from './drawings/email.js?raw';
import engine from './drawings/engine.js?raw';
import gears from './drawings/gears.js?raw';
import interest from './drawings/interest.js?raw';
import reply from './drawings/reply.js?raw';
import sampler from './drawings/sampler.js?raw';
import webPage from './drawings/webPage.js?raw';
import { screenItemsOf } from './screenItems';

/** `needs` is what the turn's context must hold for the program to find what it draws on. */
function drawn(question: RegExp, program: string | ((ask: BrainAsk) => string), needs?: RegExp): ScriptedAnswer {
  return {
    when: (ask) => !ask.purpose && question.test(ask.userText) && (needs?.test(ask.context) ?? true),
    rounds: [(ask) => draw(typeof program === 'string' ? program : program(ask))],
  };
}

/** The menu bar has a "Message" too, so the field goes by its number. */
function replyOnScreen(ask: BrainAsk): string {
  const field = screenItemsOf(ask).find(({ role, text }) => role === 'field' && text === 'Message');
  return reply.replace('#message', field?.ref ?? '');
}

/** Every follow-up pill of these drawings is answered by another of them. */
export const drawingAnswers: ScriptedAnswer[] = [
  drawn(/\b(explain|walk me through) (this|the|my) (e-?mail|mail|screen)|over budget/i, email, /€6,150/),
  drawn(/how (do|can) i (reply|answer)/i, replyOnScreen, /field "Message"/),
  drawn(/where .*\bcache\b/i, cache, /<drawing>.*how a web page loads/s),
  drawn(/\b(how|explain|draw)\b.*\b(web ?page|website|the web|internet)\b|flow ?chart/i, webPage),
  drawn(/\b(how long|when)\b.*\bdoubles?\b|rule of (72|seventy)/i, doubling),
  drawn(/compound(ing| interest)/i, interest),
  drawn(/\b(how|show|build|explain)\b.*\bgears\b/i, gears),
  drawn(/\b(how|show|build|explain)\b.*\b(engine|piston)s?\b/i, engine),
  drawn(/\b(can you|you can) draw\b|\bdraw (me )?something\b/i, sampler),
];
