import { errorMessage } from '@common/errors';
import type { GlobalRect } from '@common/geometry/spaces';
import { within } from '@main/shell/timing';
import { oncePerDesktop } from '@main/shell/userData';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
import { runAutomationScript } from '../macos/osascript';
import accessibility from '../macos/scripts/accessibility.js?raw';
import menuBarScript from '../macos/scripts/menuBar.js?raw';
import { rectSchema } from '../probes/probeRecords';

/** A status icon of the macOS menu bar. */
export interface MenuBarItem extends GlobalRect {
  name: string;
}

const appleItemsMaximumAgeMs = 5000;
const appleReadTimeoutMs = 3000;
const allItemsMaximumAgeMs = 60_000;
const allReadTimeoutMs = 8000;
const defaultBudgetMs = 700;
const sameItemDistance = 4;

const itemsSchema = z.array(rectSchema.extend({ name: z.string() }));

/** What the last successful read of one mode found. */
class MenuBarCache {
  items: MenuBarItem[] = [];
  private readAt = Number.NEGATIVE_INFINITY;
  private read: Promise<void> | null = null;

  constructor(
    private readonly mode: 'apple' | 'all',
    private readonly maximumAgeMs: number,
    private readonly timeoutMs: number,
  ) {}

  /** Callers share one read, and it never fails. */
  async refresh(): Promise<void> {
    if (Date.now() - this.readAt < this.maximumAgeMs) return;
    this.read ??= this.runScript().finally(() => {
      this.read = null;
    });
    await this.read;
  }

  private async runScript(): Promise<void> {
    try {
      const options = { timeoutMs: this.timeoutMs, parameters: { mode: this.mode } };
      this.items = itemsSchema.parse(await runAutomationScript([accessibility, menuBarScript], options));
      this.readAt = Date.now();
    } catch (error) {
      // Both reads fail for the same reasons, and one of them saying so is enough.
      if (this.mode === 'all') console.warn('⚠️ Could not read menu bar items:', errorMessage(error));
    }
  }
}

const appleItems = oncePerDesktop(() => new MenuBarCache('apple', appleItemsMaximumAgeMs, appleReadTimeoutMs));
const allItems = oncePerDesktop(() => new MenuBarCache('all', allItemsMaximumAgeMs, allReadTimeoutMs));

/** Asking every app takes seconds, so it is done ahead of need and never waited for. */
export function warmMenuBarItems(): void {
  if (canReadMenuBar()) void allItems().refresh();
}

/** The system's own icons, fresh if they come within the budget, and the other apps' as last seen. */
export async function getMenuBarItems(budgetMs = defaultBudgetMs): Promise<MenuBarItem[]> {
  if (!canReadMenuBar()) return [];
  warmMenuBarItems();
  await within(budgetMs, appleItems().refresh(), undefined);

  const merged = [...appleItems().items];
  for (const item of allItems().items) {
    const isKnown = merged.some(({ name, x }) => name === item.name && Math.abs(x - item.x) < sameItemDistance);
    if (!isKnown) merged.push(item);
  }
  return merged;
}

function canReadMenuBar(): boolean {
  const { os, permissions } = desktop();
  return os === 'darwin' && permissions.isAccessibilityTrusted(false);
}
