import { once } from 'node:events';
import type { Server } from 'node:http';

/** Listens on this computer only, at a port of the system's choosing unless one is given. Answers the origin. */
export async function listenOnLoopback(server: Server, port = 0): Promise<string> {
  await once(server.listen(port, '127.0.0.1'), 'listening');
  const address = server.address();
  return `http://127.0.0.1:${typeof address === 'object' && address ? address.port : port}`;
}
