import { desktop } from '@platform/desktop';

/** Null on Windows, and for a run that is not packaged as an app. */
export function runningAppBundlePath(): string | null {
  const { isPackaged, executablePath } = desktop().app;
  return (isPackaged && /^.*?\.app(?=\/)/.exec(executablePath)?.[0]) || null;
}

export function revealAppInFinder(): void {
  const { app, links } = desktop();
  links.showInFileManager(runningAppBundlePath() ?? app.executablePath);
}
