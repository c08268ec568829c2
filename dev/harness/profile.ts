import { mkdirSync, mkdtempSync, realpathSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Settings } from '@common/shell/settings';
import { keyFileSecrets } from '@platform/browser/keyFileSecrets';
import type { StandInCloud } from '../cloud/standInCloud';

/** A throw-away home folder with Pavu's user data inside it. */
export class Profile {
  readonly home = realpathSync(mkdtempSync(join(tmpdir(), 'pavu-home-')));
  readonly userData = join(this.home, '.config', 'Pavu');

  constructor() {
    mkdirSync(this.userData, { recursive: true });
  }

  /** A path in the user-data folder. */
  path(...names: string[]): string {
    return join(this.userData, ...names);
  }

  writeSettings(settings: Partial<Settings>): void {
    writeFileSync(this.path('settings.json'), JSON.stringify(settings));
  }

  /** Leaves what an earlier sign-in would have left, so that the app starts signed in and opens nothing. */
  async writeAccount({ accounts, user }: StandInCloud): Promise<void> {
    const secrets = keyFileSecrets(() => this.path('secrets.key'));
    const encrypted = await secrets.encrypt(accounts.issueTokens(user).refreshToken);
    const { id: userId, email, name } = user;
    const account = { encryptedRefreshToken: encrypted.toString('base64'), userId, email, name };
    writeFileSync(this.path('account.json'), JSON.stringify(account));
  }

  remove(): void {
    rmSync(this.home, { recursive: true, force: true, maxRetries: 5 });
  }
}
