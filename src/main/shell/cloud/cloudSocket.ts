import { apiBaseURL } from '../environment';

/** The close code of a socket whose work is done. */
export const normalClosure = 1000;

/**
 * Starts connecting to a live socket of the cloud, with a token from `accountService.getAccessToken`. The token travels
 * as a subprotocol, so that it stays out of addresses and their logs. Binary frames arrive as `ArrayBuffer`s.
 */
export function openCloudSocket(apiPath: string, protocol: string, accessToken: string): WebSocket {
  const socket = new WebSocket(apiBaseURL().replace(/^http/, 'ws') + apiPath, [protocol, `pavu.bearer.${accessToken}`]);
  socket.binaryType = 'arraybuffer';
  return socket;
}
