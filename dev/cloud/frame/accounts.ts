/*
 * Keeps the users of the local cloud and issues, checks and withdraws their tokens. Access tokens
 * live in memory with an expiry and end with the run; refresh tokens are held in the store as
 * digests, which last longer when it has a folder. Spending a refresh token removes it and names
 * its user, for whom a new pair can then be issued.
 */
import { createHash, randomBytes } from 'node:crypto';
import { userInfo } from 'node:os';
import { secondMs } from '@common/durations';
import { capitalize } from '@common/text';
import type { CloudStore, CloudWay, UserState } from './cloudStore';

export interface CloudUser {
  id: string;
  email: string;
  name: string;
}

/** Refresh tokens are kept by their digest, so that the file signs nobody in. */
const sessions: UserState<{ digests: string[] }> = {
  name: 'sessions',
  // Makes a new array for each user; a shared one would mix their sessions.
  initial: () => ({ digests: [] }),
  isKeptOnDisk: true,
};

/**
 * 24 random bytes give 32 characters after the prefix, all fit for a URL or a header.
 */
export const randomToken = (prefix: string) => `${prefix}_${randomBytes(24).toString('base64url')}`;
export const digestOf = (text: string) => createHash('sha256').update(text).digest('base64url');

function firstUser(way: CloudWay): CloudUser {
  if (way === 'demo') return { id: 'u_demo', email: 'robin@example.com', name: 'Robin Demo' };
  const { username } = userInfo();
  return { id: 'u_personal', email: `${username}@localhost`, name: capitalize(username) };
}

/** Who may sign in, and the tokens that they hold. */
export class Accounts {
  readonly users: [CloudUser, ...CloudUser[]];
  /**
   * May be changed during a run. It affects only tokens issued afterwards, since the expiry is
   * fixed at issue.
   */
  accessTokenLifetimeSeconds = 3600;
  private readonly accessTokens = new Map<string, { user: CloudUser; expiresAt: number }>();

  constructor(
    way: CloudWay,
    private readonly store: CloudStore,
  ) {
    this.users = [firstUser(way)];
  }

  addUser(name: string): CloudUser {
    // "Ann Lee" becomes "ann-lee". Names should differ in this form, because the id made from it
    // is the key to the user's stored state.
    const handle = name.toLowerCase().replace(/\W+/g, '-');
    const user = { id: `u_${handle}`, email: `${handle}@example.com`, name };
    this.users.push(user);
    return user;
  }

  issueTokens(user: CloudUser) {
    const accessToken = randomToken('access');
    const refreshToken = randomToken('refresh');
    const expiresIn = this.accessTokenLifetimeSeconds;
    this.accessTokens.set(accessToken, { user, expiresAt: Date.now() + expiresIn * secondMs });
    // Only the digest is kept, so the answer below is the one time the refresh token can be read.
    this.store.of(sessions, user.id).digests.push(digestOf(refreshToken));
    return { accessToken, refreshToken, expiresIn, user };
  }

  holderOf(accessToken: string | undefined): CloudUser | null {
    const grant = accessToken ? this.accessTokens.get(accessToken) : undefined;
    // A token stops working at the very millisecond of its expiry.
    return grant && grant.expiresAt > Date.now() ? grant.user : null;
  }

  /** A refresh token works once. */
  spendRefreshToken(refreshToken: string): CloudUser | null {
    // The token doesn't say whose it is, so each user's digests are searched.
    for (const user of this.users) {
      const { digests } = this.store.of(sessions, user.id);
      const index = digests.indexOf(digestOf(refreshToken));
      if (index === -1) continue;
      digests.splice(index, 1);
      return user;
    }
    return null;
  }

  expireAccessTokens(): void {
    // Leaves the refresh digests alone, so clients can still get new tokens.
    this.accessTokens.clear();
  }

  /** As when an administrator signs every device out. */
  endSessions(): void {
    this.expireAccessTokens();
    // Sets the list on the live record that the store holds, so the next save sees the change.
    for (const user of this.users) this.store.of(sessions, user.id).digests = [];
  }
}
