/*
 * Lets one process at a time hold a folder. A newcomer first tries to connect: an answer means
 * that the lock is taken, and the holder's `onKnock` runs; otherwise the newcomer starts listening
 * itself.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** A local socket named after the folder: whoever listens on it holds the lock, and a connection is the knock. */
export async function takeInstanceLock(folder: string, onKnock: () => void): Promise<boolean> {
  const name = `pavu-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`;
  const isPipe = process.platform === 'win32';
  const address = isPipe ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
  if (await knock(address)) return false;

  const removeSocket = () => isPipe || rmSync(address, { force: true });
  // Nobody answered, so a socket file still here was left by a process that has ended, and
  // listening would fail while it exists. Windows pipes leave no file.
  removeSocket();
  const server = createServer((socket) => {
    socket.destroy();
    onKnock();
  });
  await once(server.listen(address), 'listening');
  process.once('exit', removeSocket);
  return true;
}

function knock(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    connect(address, () => resolve(true)).on('error', () => resolve(false));
  });
}
