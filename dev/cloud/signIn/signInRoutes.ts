/*
 * Signs a desktop app in through the browser, with a one-time code and a PKCE challenge. The
 * page's form posts the choice, the redirect carries a code to the app, and the token route trades
 * it for tokens. The codes map links these two steps.
 */
import { html } from 'hono/html';
import { z } from 'zod';
import { type CloudUser, digestOf, randomToken } from '../frame/accounts';
import { Refusal, readBody, readQuery, reply } from '../frame/replies';
import type { RouteGroup } from '../frame/routeGroup';
import { websitePage } from '../frame/websitePage';

const signInQuery = z.strictObject({
  state: z.string().min(16),
  code_challenge: z.base64url().length(43),
  code_challenge_method: z.literal('S256'),
  redirect_uri: z.string().regex(/^http:\/\/127\.0\.0\.1:\d+\/auth\/callback$/),
});

const grant = z.discriminatedUnion('grantType', [
  z.strictObject({
    grantType: z.literal('authorization_code'),
    code: z.string(),
    codeVerifier: z.string().min(43).max(128),
    deviceName: z.string(),
  }),
  z.strictObject({ grantType: z.literal('refresh_token'), refreshToken: z.string() }),
]);

function signInPage(users: CloudUser[]) {
  return websitePage(
    'Sign in to Pavu',
    html`<form method="post">
      ${users.map(({ id, name }) => html`<button name="userId" value="${id}">Continue as ${name}</button>`)}
      <button class="quiet">Cancel</button>
    </form>`,
  );
}

export const signInRoutes: RouteGroup = ({ website, openApi, accounts }) => {
  // Codes live in memory, from the redirect until they are first presented.
  const codes = new Map<string, { user: CloudUser; challenge: string }>();

  function spendCode(code: string, codeVerifier: string): CloudUser | null {
    const issued = codes.get(code);
    // Deleting before the check means a code works once, and a wrong verifier uses it up too.
    codes.delete(code);
    return issued?.challenge === digestOf(codeVerifier) ? issued.user : null;
  }

  website.get('/desktop/sign-in', (context) => {
    // Called only for its check, so a bad query gets no page.
    readQuery(context, signInQuery);
    return context.html(signInPage(accounts.users));
  });

  website.post('/desktop/sign-in', async (context) => {
    const query = readQuery(context, signInQuery);
    const { userId } = await context.req.parseBody();
    const user = accounts.users.find(({ id }) => id === userId);
    const callback = new URL(query.redirect_uri);
    // Cancel sends no userId, so the app gets its state back without a code.
    if (user) {
      const code = randomToken('code');
      codes.set(code, { user, challenge: query.code_challenge });
      callback.searchParams.set('code', code);
    }
    callback.searchParams.set('state', query.state);
    // With 303 the browser follows the form's POST with a GET.
    return context.redirect(callback, 303);
  });

  openApi.post('/desktop-auth/token', async (context) => {
    const body = await readBody(context, grant);
    const user =
      body.grantType === 'refresh_token'
        ? accounts.spendRefreshToken(body.refreshToken)
        : spendCode(body.code, body.codeVerifier);
    if (!user) throw new Refusal(401, 'INVALID_GRANT', 'The grant is not valid');
    return reply(accounts.issueTokens(user));
  });

  openApi.post('/desktop-auth/logout', async (context) => {
    const { refreshToken } = await readBody(context, z.strictObject({ refreshToken: z.string() }));
    // The result is ignored, so a token already spent gets the same answer.
    accounts.spendRefreshToken(refreshToken);
    return reply();
  });
};
