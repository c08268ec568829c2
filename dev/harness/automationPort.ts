import { createServer } from 'node:http';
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

export async function freePort(): Promise<number> {
  const server = createServer();
  const { port } = new URL(await listenOnLoopback(server));
  await new Promise((resolve) => server.close(resolve));
  return Number(port);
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
