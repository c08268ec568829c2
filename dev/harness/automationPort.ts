import { createServer, type Server } from 'node:http';
import { listenOnLoopback } from '@main/shell/loopback';
import { z } from 'zod';

const turnReport = z.looseObject({
  turnId: z.string(),
  outcome: z.string(),
  failure: z.string().optional(),
  tools: z.array(z.string()),
  userText: z.string(),
  pavuText: z.string(),
});

export type ReportedTurn = z.infer<typeof turnReport>;

/** Below those that systems hand out by themselves, one of which could be taken while the app is still starting. */
const ports = { first: 21_000, last: 32_000 };

/** Null when the port is taken. */
function hold(port: number): Promise<Server | null> {
  const server = createServer().unref();
  return listenOnLoopback(server, port).then(
    () => server,
    () => null,
  );
}

/** A port that stays free for this process: it holds the next one up, which makes every other journey pass over both. */
export async function freePort(): Promise<number> {
  for (let port = ports.first; port < ports.last; port += 2) {
    const trial = (await hold(port + 1)) && (await hold(port));
    if (!trial) continue;
    await new Promise((resolve) => trial.close(resolve));
    return port;
  }
  throw new Error('No port is free for the app.');
}

/** A client of the app's local automation port. */
export class AutomationPort {
  constructor(readonly port: number) {}

  get(path: string): Promise<unknown> {
    return this.request(path, { method: 'GET' });
  }

  post(path: string, body: object = {}): Promise<unknown> {
    return this.request(path, { method: 'POST', body: JSON.stringify(body) });
  }

  async turns(): Promise<ReportedTurn[]> {
    return z.array(turnReport).parse(await this.get('/turns'));
  }

  private async request(path: string, init: RequestInit): Promise<unknown> {
    const response = await fetch(`http://127.0.0.1:${this.port}${path}`, init);
    if (!response.ok) throw new Error(`${init.method} ${path} answered ${response.status}: ${await response.text()}`);
    return response.json();
  }
}
