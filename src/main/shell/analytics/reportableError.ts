import type { RendererErrorReport } from '@common/pages/rendererErrorReport';
import { cutTo } from '@common/text';

const maximumErrorMessageLength = 500;
const maximumErrorNameLength = 100;
const maximumStackLength = 4000;

/** Whatever was thrown, as an error with a message of bounded length. The original is left as it is. */
export function reportableError(thrown: unknown): Error {
  if (!(thrown instanceof Error)) return new Error(cutTo(describe(thrown), maximumErrorMessageLength));
  if (thrown.message.length <= maximumErrorMessageLength) return thrown;
  const message = cutTo(thrown.message, maximumErrorMessageLength);
  const stack = thrown.stack?.replace(thrown.message, () => message);
  return Object.assign(new Error(message), { name: thrown.name, stack });
}

export function errorFromReport(report: RendererErrorReport): Error {
  const error = new Error(cutTo(report.message, maximumErrorMessageLength));
  error.name = cutTo(report.name, maximumErrorNameLength);
  if (report.stack) error.stack = `${error.name}: ${error.message}\n${cutTo(report.stack, maximumStackLength)}`;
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
