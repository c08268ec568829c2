import { desktop } from '@platform/desktop';

/** At once, without the quit sequence. */
export function relaunchApp(): void {
  const { app } = desktop();
  app.relaunch();
  app.exit(0);
}
