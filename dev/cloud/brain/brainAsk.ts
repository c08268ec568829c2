import { Refusal } from '../frame/replies';

type ToolOutcome = { id: string; text: string; isError: boolean };

/** A message of either vendor's form, reduced to what the stand-in reads of it. */
export interface PlainMessage {
  role: 'user' | 'assistant';
  texts: string[];
  calls: { id: string; name: string }[];
  results: ToolOutcome[];
}

interface AskedWith {
  system: string;
  toolNames: string[];
  /** Only the cloud is told these three. */
  tier?: string;
  purpose?: string;
  turnId?: string;
  /** The request as it was sent. */
  body: unknown;
}

/** One request to the brain, as a script or a test wants to read it. */
export interface BrainAsk extends AskedWith {
  messages: PlainMessage[];
  /** The last text of the message that opened the turn. */
  userText: string;
  /** The texts before it: labels, memory, the screen map. */
  context: string;
  /** The brain's earlier replies in this turn, not counting a call of load_tools. */
  round: number;
  /** What the tools of the previous reply answered. */
  toolResults: ToolOutcome[];
}

export function invalidRequest(message: string): Refusal {
  return new Refusal(400, 'invalid_request_error', message);
}

export function buildAsk(messages: PlainMessage[], askedWith: AskedWith): BrainAsk {
  checkOrder(messages, askedWith.purpose === 'agent');
  if (new Set(askedWith.toolNames).size < askedWith.toolNames.length) throw invalidRequest('Tool names must be unique');

  const turnStart = messages.findLastIndex(({ role, results }) => role === 'user' && results.length === 0);
  const [opening, ...rest] = messages.slice(turnStart);
  const replies = rest.filter(({ role, calls }) => role === 'assistant' && calls[0]?.name !== 'load_tools');
  return {
    ...askedWith,
    messages,
    userText: opening?.texts.at(-1) ?? '',
    context: opening?.texts.slice(0, -1).join('\n') ?? '',
    round: replies.length,
    toolResults: messages.at(-1)?.results ?? [],
  };
}

/** A spark has the service's own tools, whose paused turn goes on from the brain's unfinished message. */
function checkOrder(messages: PlainMessage[], canBePaused: boolean): void {
  const last = messages.at(-1);
  const isPaused = canBePaused && last?.calls.length === 0;
  if (messages[0]?.role !== 'user' || (last?.role !== 'user' && !isPaused)) {
    throw invalidRequest('The conversation must begin and end with a user message');
  }
  const callIds = idsOf(messages.flatMap(({ calls }) => calls));
  if (new Set(callIds).size < callIds.length) throw invalidRequest('Tool call ids must be unique');

  messages.forEach(({ results }, index) => {
    const awaited = idsOf(messages[index - 1]?.calls ?? []).join();
    const given = idsOf(results).join();
    if (awaited !== given) {
      throw invalidRequest(`Message ${index} holds results for [${given}], but the calls before it are [${awaited}]`);
    }
  });
}

function idsOf(items: { id: string }[]): string[] {
  return items.map(({ id }) => id).sort();
}
