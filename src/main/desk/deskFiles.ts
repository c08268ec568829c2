/*
 * Fetches a Desk file either to preview it as text or to save it where the user chooses. A preview
 * depends on the type and size of the download, and a save proposes a cleaned name in the
 * downloads folder.
 */
import { join } from 'node:path';
import type { DeskFileContent } from '@common/desk/deskTask';
import { cutTo } from '@common/text';
import { writeFileAtomically } from '@main/shell/atomicFile';
import type { WindowPage } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { readFile } from './deskApi';

const maximumPreviewBytes = 2_000_000;
const maximumNameLength = 200;
const textualTypePattern = /^text\/|json|xml|yaml|javascript|typescript|x-python|x-shellscript/i;
/** Their type says "xml", but they are zip archives. */
const officeTypePattern = /openxmlformats/i;

export async function previewDeskFile(fileId: string): Promise<DeskFileContent> {
  const { data, mime } = await readFile(fileId);
  const isText = textualTypePattern.test(mime) && !officeTypePattern.test(mime);
  // The limit counts bytes, not characters. The type is given back even without text, so the
  // caller can still tell what the file is.
  return { text: isText && data.length <= maximumPreviewBytes ? data.toString('utf8') : null, mime };
}

/** Gives the path that the user chose, or `null` when they cancelled; only then is the file downloaded. */
export async function saveDeskFile(fileId: string, fileName: string, parent: WindowPage): Promise<string | null> {
  const { app, dialogs } = desktop();
  const defaultPath = join(app.folder('downloads'), proposedName(fileName));
  const path = await dialogs.chooseSavePath({ parent, defaultPath });
  if (!path) return null;
  writeFileAtomically(path, (await readFile(fileId)).data);
  return path;
}

function proposedName(fileName: string): string {
  // Drops all up to the last slash or backslash, across line breaks too, so the proposal stays
  // inside the downloads folder.
  const name = cutTo(fileName.replace(/^.*[/\\]/s, ''), maximumNameLength);
  // An empty name, '.' and '..' name no file, so they become 'file'.
  return /^\.{0,2}$/.test(name) ? 'file' : name;
}
