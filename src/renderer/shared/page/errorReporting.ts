/*
 * Listens on `window` for uncaught errors and unhandled rejections, reduces whatever was thrown to
 * a name, a message and a stack, and sends that over the bridge. Both listeners share one counter,
 * so together they use up a single allowance of reports.
 */
import type { PageName } from '@common/pages/pageName';
import type { RendererErrorReport } from '@common/pages/rendererErrorReport';

const maximumReportsPerWindow = 25;

/** Tells the main process of the page's uncaught errors; a page that throws in a loop soon falls silent. */
export function startErrorReporting(pageName: PageName): void {
  let reportsSent = 0;
  const report = (source: RendererErrorReport['source'], thrown: unknown) => {
    if (reportsSent >= maximumReportsPerWindow) return;
    // Counted before the bridge is called, so a call that throws uses up a report too.
    reportsSent += 1;
    pavu.reportError({ window: pageName, source, ...describeThrown(thrown) });
  };
  // `event.error` can be null, as for a script from another origin; the message is then all there
  // is.
  window.addEventListener('error', (event) => report('error', event.error ?? event.message));
  window.addEventListener('unhandledrejection', (event) => report('unhandledrejection', event.reason));
}

function describeThrown(thrown: unknown): Pick<RendererErrorReport, 'name' | 'message' | 'stack'> {
  if (thrown instanceof Error) return { name: thrown.name, message: thrown.message, stack: thrown.stack ?? null };
  return { name: 'Error', message: typeof thrown === 'string' ? thrown : 'Unknown error', stack: null };
}
