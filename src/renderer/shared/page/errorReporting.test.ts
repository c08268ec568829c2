/*
 * Checks how a page's uncaught errors turn into calls of `pavu.reportError`. `startPage` puts a
 * bare event target in place of `window` and a mock in place of the bridge, starts the reporting
 * on them and returns a way to raise events by hand.
 */
import { describe, expect, it, vi } from 'vitest';
import { startErrorReporting } from './errorReporting';

function startPage() {
  // A new target for each call keeps listeners from earlier cases out, and each start counts its
  // reports from zero.
  const page = new EventTarget();
  const reportError = vi.fn();
  vi.stubGlobal('window', page);
  vi.stubGlobal('pavu', { reportError });
  startErrorReporting('memory');
  return {
    reportError,
    raise: (type: string, fields: object) => page.dispatchEvent(Object.assign(new Event(type), fields)),
  };
}

describe('error reporting', () => {
  const error = new RangeError('too far');

  // The second row has no error object, so the event's message is used. In the last, 42 is neither
  // an `Error` nor a string, so a fixed text stands in.
  it.each([
    ['error', { error }, { name: 'RangeError', message: 'too far', stack: error.stack }],
    ['error', { error: null, message: 'Script error.' }, { name: 'Error', message: 'Script error.', stack: null }],
    ['unhandledrejection', { reason: 'no' }, { name: 'Error', message: 'no', stack: null }],
    ['unhandledrejection', { reason: 42 }, { name: 'Error', message: 'Unknown error', stack: null }],
  ])('describes an %s with %o', (source, fields, description) => {
    const { reportError, raise } = startPage();
    raise(source, fields);
    expect(reportError).toHaveBeenCalledExactlyOnceWith({ window: 'memory', source, ...description });
  });

  it('falls silent after 25 reports', () => {
    const { reportError, raise } = startPage();
    for (let count = 0; count < 30; count++) raise('error', { error });
    expect(reportError).toHaveBeenCalledTimes(25);
  });
});
