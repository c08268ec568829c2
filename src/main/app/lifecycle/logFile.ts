import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { format } from 'node:util';
import { mebibyte } from '@common/byteSizes';
import { userDataPath } from '@main/shell/userData';
import { desktop } from '@platform/desktop';

const maximumLogBytes = 5 * mebibyte;

const levelMarks = [
  ['log', ''],
  ['warn', '[warn] '],
  ['error', '[error] '],
] as const;

/** Copies the console into pavu.log from now on. Answers the file's path, or null when there can be none. */
export function startLogFile(): string | null {
  outliveClosedConsole();
  try {
    mkdirSync(userDataPath(), { recursive: true });
  } catch {
    // The console still works.
    return null;
  }
  const path = userDataPath('pavu.log');
  rotateIfLarge(path);
  for (const [level, mark] of levelMarks) {
    const print = console[level];
    console[level] = (...values: unknown[]) => {
      print(...values);
      append(path, `${new Date().toISOString()} ${mark}${format(...values)}\n`);
    };
  }
  const { app, os } = desktop();
  console.log(`📝 Pavu ${app.version} on ${os} ${app.architecture}, log at ${path}`);
  return path;
}

/** A line written to a closed pipe would be an uncaught error, which is logged, which would be another, without end. */
function outliveClosedConsole(): void {
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {});
}

function rotateIfLarge(path: string): void {
  try {
    if (statSync(path).size > maximumLogBytes) renameSync(path, `${path}.1`);
  } catch {
    // There is no log yet, or it is busy and simply grows on.
  }
}

function append(path: string, line: string): void {
  try {
    appendFileSync(path, line);
  } catch {
    // The line is on the console already, and a warning would only come back here.
  }
}
