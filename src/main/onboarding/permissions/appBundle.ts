import { desktop } from '@platform/desktop';

/** Null on Windows, and for a run that is not packaged as an app. */
export function runningAppBundlePath(): string | null {
  return /^.*?\.app(?=\/)/.exec(desktop().app.executablePath)?.[0] ?? null;
}

export function revealAppInFinder(): void {
  const { app, links } = desktop();
  links.showInFileManager(runningAppBundlePath() ?? app.executablePath);
}
