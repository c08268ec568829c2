import { isRecord, tryParseJson } from '@common/json';
import type { CloudContext } from '../cloud/frame/routeGroup';
import type { Route } from '../cloud/frame/traffic';
import type { StandInCloud } from '../cloud/standInCloud';
import { hostileValues, hugeText, markup, pathTrick } from './hostileValues';

type Spoil = (value: unknown, key: string) => unknown;

const isId = (key: string) => /^id$|Id$/.test(key);
const isDate = (value: unknown) => typeof value === 'string' && /^\d{4}-\d\d-\d\d/.test(value);
/**
 * A lone lower-case word such as "done" is taken for a kind, so the prose spoilers leave it.
 * "Done" and the empty string are prose.
 */
const isWord = (value: unknown) => typeof value === 'string' && /^[a-z_-]+$/.test(value);
const isProse = (value: unknown, key: string) =>
  typeof value === 'string' && !isId(key) && !isDate(value) && !isWord(value);

/** Each spoils some sorts of value and leaves the rest sound: an answer that is wrong all over never reaches a view. */
export const spoilers = {
  markup: (value, key) => (isProse(value, key) ? markup : value),
  'huge texts': (value, key) => (isProse(value, key) ? hugeText : value),
  'empty texts and negative numbers': (value, key) => {
    if (typeof value === 'number') return -1000;
    return isProse(value, key) ? '' : value;
  },
  'names of the prototype': (value, key) => (isId(key) || isProse(value, key) ? '__proto__' : value),
  'unknown kinds and path tricks': (value, key) => {
    if (isId(key) && typeof value === 'string') return `${pathTrick}/${value}`;
    return isWord(value) && key !== 'type' ? 'constructor' : value;
  },
  'wild numbers and dates': (value) => {
    if (isDate(value)) return '9999-99-99';
    return typeof value === 'number' ? Number.MAX_VALUE : value;
  },
  'wrong types': (value, key) => (key === 'type' ? value : hostileValues[key.length % hostileValues.length]),
} satisfies Record<string, Spoil>;

const webPage = `<!doctype html><title>Sign in to this network</title>${markup}`;
const refusal = (body: object) => Response.json(body, { status: 400 });

/** What comes in an answer's place from a cloud that is broken, or from a network that poses as it. */
export const strangeAnswers = {
  'a web page': () => new Response(webPage, { headers: { 'content-type': 'text/html' } }),
  nothing: () => new Response(null),
  'a huge refusal': () =>
    refusal({ code: hugeText, message: hugeText, details: [{ path: hugeText, message: hugeText }] }),
  'a refusal of wrong types': () =>
    refusal({ code: {}, message: hostileValues, details: hostileValues.map((path) => ({ path })) }),
} satisfies Record<string, () => Response>;

/** Until the returned function is called, every answer, streamed event and socket message is spoiled on its way. */
export function spoilAnswers(cloud: StandInCloud, spoil: Spoil, route: Route = '* *'): () => void {
  return cloud.traffic.intercept(route, async (_, proceed, context) => {
    // Has to come before proceed, because the handler may call env.upgrade while it runs.
    spoilSocket(context, spoil);
    const answer = await proceed();
    const type = answer.headers.get('content-type') ?? '';
    if (!/json|event-stream/.test(type)) return answer;
    // The dot stops at a line's end, so each line of an event stream is spoiled by itself: in
    // `data: {"a":1}` the prefix stays and only the part from the brace on is rewritten.
    const text = (await answer.text()).replace(/\{.*/g, (json) => spoiledJson(json, spoil));
    return new Response(text, { status: answer.status, headers: { 'content-type': type } });
  });
}

function spoilSocket({ env }: CloudContext, spoil: Spoil): void {
  const { upgrade } = env;
  if (!upgrade) return;
  env.upgrade = (onOpen) =>
    upgrade((socket) => {
      // Keeps the original send, which the replacement below needs in order not to call itself.
      // The noise goes out before onOpen, so the client meets it ahead of any real message.
      const send = socket.send.bind(socket);
      for (const noise of ['', 'null', '{"type":"constructor"}', markup, new Uint8Array(3)]) send(noise);
      socket.send = (data) => send(typeof data === 'string' ? spoiledJson(data, spoil) : data);
      onOpen(socket);
    });
}

function spoiledJson(json: string, spoil: Spoil): string {
  // Containers are returned as they are, so that stringify walks on into them and only leaves
  // reach the spoiler. Where a spoiler gives undefined, the key drops out of its object: "wrong
  // types" does so for a key of nine letters, as index 9 of the hostile values is undefined.
  return JSON.stringify(tryParseJson(json) ?? null, (key, value) =>
    isRecord(value) || Array.isArray(value) ? value : spoil(value, key),
  );
}
