import type { BrowserTab } from '@common/screen/browserTab';
import { z } from 'zod';
import { runPowerShellJSON } from './powerShell';
import automation from './scripts/automation.ps1?raw';
import browserTabScript from './scripts/browserTab.ps1?raw';
import user32 from './scripts/user32.ps1?raw';

const windowSchema = z.object({ url: z.string(), title: z.string().nullish() });
// Edge writes its name with a zero-width space after the first word.
const browserNameEnding =
  /\s[-–—]\s(?:Google Chrome|Microsoft\u200b? Edge|Brave|Mozilla Firefox|Arc|Vivaldi|Opera)(?: \([^)]*\))?$/i;

/** Never fails. */
export async function browserTabWindows(timeoutMs: number): Promise<BrowserTab | null> {
  try {
    const window = windowSchema.parse(await runPowerShellJSON([user32, automation, browserTabScript], { timeoutMs }));
    const url = webAddressOf(window.url.trim());
    return url ? { url, title: window.title?.replace(browserNameEnding, '').trim() || null } : null;
  } catch {
    // A window with no address bar and one that does not answer come to the same: no page is known.
    return null;
  }
}

/** The address bar leaves the scheme out, and may hold a search that is being typed. */
function webAddressOf(text: string): string | null {
  if (!text || /\s/.test(text)) return null;
  const address = /^[a-z][a-z\d+.-]*:\/\//i.test(text) ? text : `https://${text}`;
  return /^https?:\/\//i.test(address) ? address : null;
}
