import { EventEmitter } from 'node:events';
import { hostname } from 'node:os';
import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { type AccountState, signedOutAccountState } from '@common/shell/account';
import { desktop } from '@platform/desktop';
import { apiBaseURL } from '../environment';
import { SingleFlight } from '../singleFlight';
import { Timer } from '../timing';
import { type AuthorizationGrant, authorizeInBrowser } from './browserSignIn';
import { readCloudData } from './cloudEnvelope';
import { readErrorMessage } from './cloudErrors';
import { readStoredAccount, removeStoredAccount, writeStoredAccount } from './storedAccount';
import { requestTokens, sendLogout, type TokenResponse, tokenResponse } from './tokenEndpoint';

const signInTimeoutMs = 10 * minuteMs;
const accessTokenRefreshMarginMs = 60 * secondMs;

interface AccountEvents {
  change: [AccountState];
  /** A sign-in through the browser has finished; not emitted for a restored one. */
  signedIn: [];
  /** The cloud refused the refresh token. */
  sessionEnded: [];
}

/** The only holder of the user's cloud credentials. */
export class AccountService extends EventEmitter<AccountEvents> {
  private state = signedOutAccountState;
  private refreshToken: string | null = null;
  private accessToken: { value: string; expiresAt: number } | null = null;
  private readonly refreshInFlight = new SingleFlight<string | null>();
  private pendingSignIn: AbortController | null = null;
  private readonly signInTimeout = new Timer();

  get currentState(): AccountState {
    return this.state;
  }

  /** For work that outlasts a wait: the function tells whether the user of this moment is still the one signed in. */
  noteUser(): () => boolean {
    const { userId } = this.state;
    return () => this.state.userId === userId;
  }

  /** Restores the last sign-in. The first authorized call then fetches an access token. */
  async load(): Promise<void> {
    const account = await readStoredAccount().catch((error) => {
      console.warn('⚠️ Could not restore account, signing out:', error);
      this.clearLocalAccount();
    });
    if (!account) return;
    const { refreshToken, ...user } = account;
    this.refreshToken = refreshToken;
    this.setState({ isSignedIn: true, ...user });
  }

  /** Settles when the sign-in has ended in any way; a failure shows as `signInError`. */
  async signIn(): Promise<void> {
    this.cancelSignIn();
    this.pendingSignIn = new AbortController();
    const { signal } = this.pendingSignIn;
    this.signInTimeout.start(signInTimeoutMs, () => this.cancelSignIn());
    this.setState({ isSigningIn: true, signInError: null });
    try {
      const grant = await authorizeInBrowser(signal);
      if (grant) await this.redeemAuthorizationCode(grant, signal);
      else this.endSignIn({ signInError: 'Sign-in was cancelled in the browser.' });
    } catch (error) {
      if (signal.aborted) return;
      console.warn('⚠️ Sign-in failed:', errorMessage(error));
      this.endSignIn({ signInError: "Couldn't finish signing in. Please try again." });
    }
  }

  cancelSignIn(): void {
    if (!this.pendingSignIn) return;
    this.pendingSignIn.abort();
    this.endSignIn();
  }

  signOut(): void {
    const { refreshToken } = this;
    const accessToken = this.accessTokenValidFor(0);
    this.cancelSignIn();
    this.clearLocalAccount();
    console.log('👤 Signed out');
    if (refreshToken) sendLogout(refreshToken, accessToken);
  }

  /** Null when signed out, and while the cloud cannot be reached. Concurrent callers share one refresh. */
  async getAccessToken({ forceRefresh = false } = {}): Promise<string | null> {
    const held = forceRefresh ? null : this.accessTokenValidFor(accessTokenRefreshMarginMs);
    if (held || !this.refreshToken) return held;
    const { refreshToken } = this;
    return this.refreshInFlight.run(() => this.refreshAccessToken(refreshToken));
  }

  /** A refresh spends the stored token, so quitting in the middle of one would sign the user out. */
  async whenRefreshed(): Promise<void> {
    await this.refreshInFlight.current;
  }

  /** A refused token is refreshed and the request repeated once, so its body must not be a stream. */
  async authorizedFetch(apiPath: string, init: RequestInit = {}): Promise<Response> {
    const isSameUser = this.noteUser();
    const attempt = async (forceRefresh: boolean) => {
      const accessToken = await this.getAccessToken({ forceRefresh });
      init.signal?.throwIfAborted();
      // What was asked for one user is never sent with the token of the next.
      return isSameUser() ? this.send(apiPath, init, accessToken) : signedOutResponse();
    };
    const response = await attempt(false);
    if (response.status !== 401 || !this.refreshToken) return response;
    await response.body?.cancel();
    return attempt(true);
  }

  private async send(apiPath: string, init: RequestInit, accessToken: string | null): Promise<Response> {
    if (!accessToken) {
      if (this.refreshToken) throw new Error('Pavu Cloud is unreachable');
      return signedOutResponse();
    }
    const headers = new Headers(init.headers);
    headers.set('authorization', `Bearer ${accessToken}`);
    headers.set('x-pavu-version', desktop().app.version);
    return fetch(apiBaseURL() + apiPath, { ...init, headers });
  }

  private async redeemAuthorizationCode(grant: AuthorizationGrant, signal: AbortSignal): Promise<void> {
    const response = await requestTokens({ grantType: 'authorization_code', ...grant, deviceName: hostname() });
    if (!response.ok) {
      throw new Error(`Token exchange failed (${response.status}): ${await readErrorMessage(response)}`);
    }
    const tokens = await readCloudData(response, tokenResponse);
    signal.throwIfAborted();
    this.forgetPendingSignIn();
    await this.acceptTokens(tokens);
    // The key store can keep a token waiting behind a prompt of its own, long enough for a sign-out.
    if (!this.refreshToken) return;
    console.log(`👤 Signed in as ${tokens.user.email ?? tokens.user.name ?? 'Pavu user'}`);
    this.emit('signedIn');
  }

  private async refreshAccessToken(refreshToken: string): Promise<string | null> {
    try {
      const response = await requestTokens({ grantType: 'refresh_token', refreshToken });
      const tokens = response.ok ? await readCloudData(response, tokenResponse) : null;
      // The answer is dropped when the user has signed out, or in again, since it was asked for.
      if (this.refreshToken === refreshToken) {
        if (tokens) await this.acceptTokens(tokens);
        else this.handleRefusedRefresh(response.status);
      }
      return this.accessToken?.value ?? null;
    } catch (error) {
      console.warn('⚠️ Could not refresh access token:', errorMessage(error));
      return null;
    }
  }

  private handleRefusedRefresh(status: number): void {
    if (status !== 400 && status !== 401) throw new Error(`Refresh failed (${status})`);
    console.log('👤 Session ended; signing out');
    this.clearLocalAccount();
    this.emit('sessionEnded');
  }

  private async acceptTokens({ accessToken, refreshToken, expiresIn, user }: TokenResponse): Promise<void> {
    const identity = { userId: user.id, email: user.email, name: user.name };
    const isCurrent = () => this.refreshToken === refreshToken;
    this.refreshToken = refreshToken;
    this.accessToken = { value: accessToken, expiresAt: Date.now() + expiresIn * secondMs };
    await writeStoredAccount({ refreshToken, ...identity }, isCurrent).catch((error) => {
      console.warn('⚠️ Could not save the account, so this sign-in lasts until Pavu quits:', error);
    });
    if (!isCurrent()) return;
    this.setState({ isSignedIn: true, isSigningIn: this.pendingSignIn !== null, signInError: null, ...identity });
  }

  private accessTokenValidFor(marginMs: number): string | null {
    return this.accessToken && this.accessToken.expiresAt - marginMs > Date.now() ? this.accessToken.value : null;
  }

  private endSignIn(outcome: Partial<AccountState> = {}): void {
    this.forgetPendingSignIn();
    this.setState({ isSigningIn: false, ...outcome });
  }

  private forgetPendingSignIn(): void {
    this.signInTimeout.stop();
    this.pendingSignIn = null;
  }

  private clearLocalAccount(): void {
    this.refreshToken = null;
    this.accessToken = null;
    removeStoredAccount();
    this.setState(signedOutAccountState);
  }

  private setState(changes: Partial<AccountState>): void {
    this.state = { ...this.state, ...changes };
    this.emit('change', this.state);
  }
}

function signedOutResponse(): Response {
  return Response.json({ statusCode: 401, code: 'SIGNED_OUT', message: 'Not signed in' }, { status: 401 });
}

export const accountService = new AccountService();
