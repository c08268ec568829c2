import { EventEmitter, on } from 'node:events';
import { tryParseJson } from '@common/json';
import { escapeRegExp } from '@common/text';
import { sleep } from '@main/shell/timing';
import { Refusal, reply } from './replies';
import type { CloudContext } from './routeGroup';

/** A method and a path under the API base, in which `*` stands for any text: "PATCH /me/places/*". Sockets are GET. */
export type Route = `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE' | '*'} ${string}`;

export interface ReceivedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  headers: Record<string, string>;
  /** The parsed JSON, or the bytes of any other body. */
  body: unknown;
  userId: string | null;
}

type Proceed = () => Promise<Response>;
type Interceptor = (request: ReceivedRequest, proceed: Proceed, context: CloudContext) => Response | Promise<Response>;

/** A control holds until the function it returns is called, or for `times` requests. */
interface Duration {
  times?: number;
}

const maximumRemembered = 2000;

function matches(route: Route, { method, path }: ReceivedRequest): boolean {
  return new RegExp(`^${route.split('*').map(escapeRegExp).join('.*')}$`).test(`${method} ${path}`);
}

/** What the cloud was sent, and the ways in which a test can make it misbehave. */
export class Traffic {
  private readonly requests: ReceivedRequest[] = [];
  private readonly arrivals = new EventEmitter<{ request: [ReceivedRequest] }>();
  private readonly rules = new Set<{ route: Route; remaining: number; intercept: Interceptor }>();

  constructor(private readonly closing: AbortSignal) {}

  received(route: Route = '* *'): ReceivedRequest[] {
    return this.requests.filter((request) => matches(route, request));
  }

  /** The `count`th request to the route, whether it has come already or is yet to come. */
  async waitForRequest(route: Route, count = 1): Promise<ReceivedRequest> {
    const arrivals = on(this.arrivals, 'request', { signal: this.closing });
    for (;;) {
      const request = this.received(route)[count - 1];
      if (request) {
        await arrivals.return?.();
        return request;
      }
      await arrivals.next();
    }
  }

  /** The general control: answer in the route's place, or call `proceed` for its own answer. The oldest rule wins. */
  intercept(route: Route, intercept: Interceptor, { times = Infinity }: Duration = {}): () => void {
    const rule = { route, remaining: times, intercept };
    this.rules.add(rule);
    return () => void this.rules.delete(rule);
  }

  answer(route: Route, data: unknown, duration?: Duration): () => void {
    return this.intercept(route, () => reply(data), duration);
  }

  fail(route: Route, status: number, options: Duration & { code?: string; message?: string } = {}): () => void {
    const { code = 'SCRIPTED_FAILURE', message = 'The stand-in cloud was told to fail' } = options;
    return this.intercept(route, () => new Refusal(status, code, message).toResponse(), options);
  }

  delay(route: Route, delayMs: number, duration?: Duration): () => void {
    return this.intercept(route, (_, proceed) => sleep(delayMs, this.closing).then(proceed), duration);
  }

  /** Keeps requests waiting until the returned function is called. */
  hold(route: Route): () => void {
    const released = Promise.withResolvers<void>();
    const remove = this.intercept(route, (_, proceed) => released.promise.then(proceed));
    return () => {
      remove();
      released.resolve();
    };
  }

  /** Drops the connection before any answer, or once `afterBytes` of the answer's body have gone out. */
  cutOff(route: Route, options: Duration & { afterBytes?: number } = {}): () => void {
    const cut: Interceptor = async (_, proceed, { env: { incoming, outgoing } }) => {
      if (options.afterBytes !== undefined && outgoing) {
        const answer = await proceed();
        const start = (await answer.bytes()).subarray(0, options.afterBytes);
        outgoing.writeHead(answer.status, { 'content-type': answer.headers.get('content-type') ?? '' });
        await new Promise((resolve) => outgoing.write(start, resolve));
      }
      incoming.socket.destroy();
      return new Response(null, { headers: { 'x-hono-already-sent': 'true' } });
    };
    return this.intercept(route, cut, options);
  }

  /** The frame passes every API request through here. */
  async pass(context: CloudContext, path: string, userId: string | null, proceed: Proceed): Promise<Response> {
    const { req } = context;
    const bytes = new Uint8Array(await req.arrayBuffer());
    const isJson = req.header('content-type')?.startsWith('application/json');
    const body = isJson ? tryParseJson(new TextDecoder().decode(bytes)) : bytes;
    const request = { method: req.method, path, query: req.query(), headers: req.header(), body, userId };
    if (this.requests.push(request) > maximumRemembered) this.requests.shift();
    this.arrivals.emit('request', request);

    const rule = [...this.rules].find(({ route, remaining }) => remaining > 0 && matches(route, request));
    if (!rule) return proceed();
    rule.remaining -= 1;
    return rule.intercept(request, proceed, context);
  }
}
