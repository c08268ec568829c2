import { cp } from 'node:fs/promises';
import { join, parse } from 'node:path';
import { isTaken } from './workspacePaths';

/** Copies a file or a whole folder under a free name ("report 2.csv"), and gives the new path. */
export async function copyIntoFolder(sourcePath: string, destinationFolder: string): Promise<string> {
  const { base, name, ext } = parse(sourcePath);
  let destination = join(destinationFolder, base);
  for (let number = 2; isTaken(destination); number++) destination = join(destinationFolder, `${name} ${number}${ext}`);
  await cp(sourcePath, destination, { recursive: true, verbatimSymlinks: true });
  return destination;
}
