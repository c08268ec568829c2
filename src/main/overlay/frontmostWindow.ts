import { errorMessage } from '@common/errors';
import { hasAccessibilityPermission } from '@main/shell/permissions/screenPermissions';
import { within } from '@main/shell/timing';
import type { ForeignWindow } from '@platform/api/input';
import { desktop } from '@platform/desktop';

const rememberTimeoutMs = 150;

let rememberedWindow: ForeignWindow | null = null;

function canAskForFrontWindow(): boolean {
  const { os } = desktop();
  return os === 'win32' || (os === 'darwin' && hasAccessibilityPermission());
}

/** Notes the window that the user is working in, before Pavu takes the keyboard from it. */
export async function rememberFrontmostWindow(): Promise<void> {
  rememberedWindow = null;
  if (!canAskForFrontWindow()) return;
  // Without an answer the box opens all the same; closing it then moves no focus.
  const frontWindow = desktop()
    .synthesis.activeWindow()
    .catch(() => null);
  rememberedWindow = await within(rememberTimeoutMs, frontWindow, null);
}

export async function restoreFrontmostWindow(): Promise<void> {
  const window = rememberedWindow;
  rememberedWindow = null;
  try {
    await window?.focus();
  } catch (error) {
    console.warn('⚠️ Could not give focus back after the settings box:', errorMessage(error));
  }
}
