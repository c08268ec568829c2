import { once } from 'node:events';
import type { Server } from 'node:http';

/** Listens on this computer only, at a port of the system's choosing unless one is given. Answers the origin. */
export async function listenOnLoopback(server: Server, port = 0): Promise<string> {
  // Idle connections are the client's to close: after a stall, the server's timer would cut one with a request unread.
  server.keepAliveTimeout = 0;
  await once(server.listen(port, '127.0.0.1'), 'listening');
  const address = server.address();
  return `http://127.0.0.1:${typeof address === 'object' && address ? address.port : port}`;
}
