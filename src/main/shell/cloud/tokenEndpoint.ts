/*
 * Sends the requests that obtain, renew and end a session. `requestTokens` hands back the bare
 * response, so its caller has to check the status and read the body with `tokenResponse`.
 * `sendLogout` returns at once and lets a failure pass.
 */
import { secondMs } from '@common/durations';
import { textOrNull } from '@common/fieldSchemas';
import { z } from 'zod';
import { apiBaseURL } from '../environment';

const tokenTimeoutMs = 20 * secondMs;
const logoutTimeoutMs = 10 * secondMs;

/**
 * An empty token is refused here, when the answer is read, and not at its first use.
 */
export const tokenResponse = z.object({
  accessToken: z.string().min(1),
  refreshToken: z.string().min(1),
  expiresIn: z.number(),
  user: z.object({ id: z.string(), email: textOrNull, name: textOrNull }),
});
export type TokenResponse = z.infer<typeof tokenResponse>;

type Grant =
  | { grantType: 'authorization_code'; code: string; codeVerifier: string; deviceName: string }
  | { grantType: 'refresh_token'; refreshToken: string };

export function requestTokens(grant: Grant): Promise<Response> {
  return post('/desktop-auth/token', grant, tokenTimeoutMs);
}

export function sendLogout(refreshToken: string, accessToken: string | null): void {
  post('/desktop-auth/logout', { refreshToken }, logoutTimeoutMs, accessToken).catch(() => {
    // This computer has forgotten the token either way.
  });
}

/**
 * Resolves for any HTTP status and rejects only when no answer comes, as on a broken connection or
 * after `timeoutMs`. A null or missing token adds no `authorization` header, since spreading it
 * adds nothing.
 */
function post(apiPath: string, body: object, timeoutMs: number, accessToken?: string | null): Promise<Response> {
  return fetch(apiBaseURL() + apiPath, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...(accessToken && { authorization: `Bearer ${accessToken}` }) },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(timeoutMs),
  });
}
