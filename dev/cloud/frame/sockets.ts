/*
 * Lets a WebSocket handshake pass through the same Hono routes as an ordinary request.
 * `acceptSockets` turns the handshake into a `Request` and hands an `upgrade` function along in
 * the environment; a `liveSocket` handler calls it to open the socket. If no handler does, the
 * answer's status is written to the raw connection, which then ends.
 */
import { type Server, STATUS_CODES } from 'node:http';
import type { Handler } from 'hono';
import { type WebSocket, WebSocketServer } from 'ws';
import { offeredProtocols } from './authorization';
import { Refusal } from './replies';
import type { CloudContext, CloudEnvironment, CloudRoutes } from './routeGroup';

/** A live socket, added like any route: `api.get('/voice/speech/live', liveSocket('pavu-speech', serve))`. */
export function liveSocket(
  protocol: string,
  serve: (socket: WebSocket, context: CloudContext) => void,
): Handler<CloudEnvironment> {
  return (context) => {
    // An ordinary GET has no `upgrade`. Just the first offered protocol is compared, so the client
    // must list this one first.
    if (!context.env.upgrade || offeredProtocols(context)[0] !== protocol) {
      throw new Refusal(400, 'SOCKET_REQUIRED', `This route is a socket that speaks ${protocol}`);
    }
    context.env.upgrade((socket) => serve(socket, context));
    return context.body(null);
  };
}

/** Sends each request for a socket through the ordinary routes, so that tokens and the tests' controls apply to it. */
export function acceptSockets(server: Server, routes: CloudRoutes): WebSocketServer {
  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', async (incoming, connection, head) => {
    // Without a listener, an error event here would be thrown and could end the process.
    connection.on('error', () => connection.destroy());
    const headers = Object.entries(incoming.headers).map(([name, value]): [string, string] => [name, String(value)]);
    const request = new Request(`http://${incoming.headers.host}${incoming.url}`, { headers });
    let isAccepted = false;
    const upgrade = (onOpen: (socket: WebSocket) => void) => {
      isAccepted = true;
      sockets.handleUpgrade(incoming, connection, head, (socket) => {
        socket.on('error', () => socket.terminate());
        onOpen(socket);
      });
    };
    const { status } = await routes.fetch(request, { incoming, upgrade });
    if (!isAccepted) connection.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nconnection: close\r\n\r\n`);
  });
  return sockets;
}
