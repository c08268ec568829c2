import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { GlobalRect } from '@common/geometry/spaces';
import { oncePerDesktop } from '@main/shell/oncePerDesktop';
import { hasAccessibilityPermission } from '@main/shell/permissions/screenPermissions';
import { SingleFlight } from '@main/shell/singleFlight';
import { within } from '@main/shell/timing';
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

const appleItemsMaximumAgeMs = 5 * secondMs;
const appleReadTimeoutMs = 3 * secondMs;
const allItemsMaximumAgeMs = minuteMs;
const allReadTimeoutMs = 8 * secondMs;
const defaultBudgetMs = 700;
const sameItemDistance = 4;

const itemsSchema = z.array(rectSchema.extend({ name: z.string() }));

/** What the last successful read of one mode found. */
class MenuBarCache {
  items: MenuBarItem[] = [];
  private readAt = Number.NEGATIVE_INFINITY;
  private readonly read = new SingleFlight();

  constructor(
    private readonly mode: 'apple' | 'all',
    private readonly maximumAgeMs: number,
    private readonly timeoutMs: number,
  ) {}

  /** Callers share one read, and it never fails. */
  async refresh(): Promise<void> {
    if (Date.now() - this.readAt < this.maximumAgeMs) return;
    await this.read.run(() => this.runScript());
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
  return desktop().os === 'darwin' && hasAccessibilityPermission();
}
