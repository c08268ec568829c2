import { createHash, randomBytes } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { desktop } from '@platform/desktop';
import { webBaseURL } from '../environment';
import { listenOnLoopback } from '../loopback';
import signedInPageHTML from './signedInPage.html?raw';

const callbackPath = '/auth/callback';
const randomByteCount = 32;

export interface AuthorizationGrant {
  code: string;
  codeVerifier: string;
}

const randomText = () => randomBytes(randomByteCount).toString('base64url');

/**
 * Sends the user to the website and waits on a loopback port for the browser to come back (RFC 7636).
 * Null when the user gave up there; rejects when `signal` aborts.
 */
export async function authorizeInBrowser(signal: AbortSignal): Promise<AuthorizationGrant | null> {
  const codeVerifier = randomText();
  const state = randomText();
  const returned = Promise.withResolvers<string | null>();
  const callbackServer = createServer((request, response) =>
    handleLoopbackRequest(request, response, state, returned.resolve),
  );
  try {
    const origin = await listenOnLoopback(callbackServer);
    signal.throwIfAborted();
    signal.addEventListener('abort', () => returned.reject(signal.reason));
    desktop()
      .links.openExternal(signInPageURL(state, codeVerifier, origin + callbackPath))
      .catch(returned.reject);
    const code = await returned.promise;
    return code ? { code, codeVerifier } : null;
  } finally {
    callbackServer.close();
  }
}

function signInPageURL(state: string, codeVerifier: string, redirectURI: string): string {
  const query = new URLSearchParams({
    state,
    code_challenge: createHash('sha256').update(codeVerifier).digest('base64url'),
    code_challenge_method: 'S256',
    redirect_uri: redirectURI,
  });
  return `${webBaseURL()}/desktop/sign-in?${query}`;
}

function handleLoopbackRequest(
  request: IncomingMessage,
  response: ServerResponse,
  state: string,
  onReturn: (code: string | null) => void,
): void {
  const refuse = (text: string) => response.writeHead(400, { 'content-type': 'text/plain' }).end(text);
  const url = URL.parse(request.url ?? '', 'http://127.0.0.1');
  response.setHeader('connection', 'close');
  if (url?.pathname !== callbackPath) {
    response.writeHead(404).end();
    return;
  }
  if (url.searchParams.get('state') !== state) {
    refuse('This sign-in link is out of date. Start signing in again from Pavu.');
    return;
  }
  const code = url.searchParams.get('code');
  if (code) {
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' });
    response.end(signedInPageHTML);
  } else {
    refuse('Sign-in was cancelled. You can start again from Pavu.');
  }
  onReturn(code);
}
