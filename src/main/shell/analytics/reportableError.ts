import type { RendererErrorReport } from '@common/pages/rendererErrorReport';

const maximumErrorMessageLength = 500;
const maximumErrorNameLength = 100;
const maximumStackLength = 4000;

/** Whatever was thrown, as an error with a message of bounded length. The original is left as it is. */
export function reportableError(thrown: unknown): Error {
  if (!(thrown instanceof Error)) return new Error(describe(thrown).slice(0, maximumErrorMessageLength));
  if (thrown.message.length <= maximumErrorMessageLength) return thrown;
  const message = thrown.message.slice(0, maximumErrorMessageLength);
  const stack = thrown.stack?.replace(thrown.message, () => message);
  return Object.assign(new Error(message), { name: thrown.name, stack });
}

export function errorFromReport(report: RendererErrorReport): Error {
  const error = new Error(report.message.slice(0, maximumErrorMessageLength));
  error.name = report.name.slice(0, maximumErrorNameLength);
  if (report.stack) error.stack = `${error.name}: ${error.message}\n${report.stack.slice(0, maximumStackLength)}`;
  return error;
}

function describe(value: unknown): string {
  if (typeof value === 'string') return value;
  try {
    return JSON.stringify(value) ?? 'Unknown error';
  } catch {
    // A cycle or a big integer has no JSON form either.
    return 'Unknown error';
  }
}
