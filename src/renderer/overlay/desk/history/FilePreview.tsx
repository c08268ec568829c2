/*
 * Shows one file of the Desk with its text and saves a copy on request. An effect reads the file
 * by its id, and `FileText` picks what to draw from the outcome. Reading and saving share the one
 * note in the footer, so the later message replaces the earlier. Saving passes on the id and the
 * name and does not depend on the preview.
 */
import type { DeskFile } from '@common/desk/deskTask';
import { Button } from '@renderer/shared/controls/Button';
import { ArrowLeftIcon } from '@renderer/shared/icons';
import { whileWanted } from '@renderer/shared/whileWanted';
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { nameOf } from '../addresses';
import { EmptyLine, LoadingBlock, SheetBody, SheetFooter, SheetHeader } from '../sheets/Sheet';
import { sizeLabel } from './historyLabels';

const placeholderHeight = 160;

export function FilePreview({ file, onBack, onClose }: { file: DeskFile; onBack(): void; onClose(): void }) {
  const { id, path, size, hasContent } = file;
  // Null is an answer too: the read went through, but the file is not text. That is why the state
  // starts as undefined and not as null.
  const [text, setText] = useState<string | null>();
  const [note, setNote] = useState<string | null>(null);

  useEffect(() => {
    // The same flag disables the save button and makes `FileText` explain why there is nothing to
    // show.
    if (!hasContent) return;
    // What `whileWanted` returns becomes the cleanup of this effect, which React runs when the
    // file changes or the preview closes.
    return whileWanted(pavu.readDeskFile(id), (result) =>
      result.ok ? setText(result.value.text) : setNote(result.error),
    );
  }, [id, hasContent]);

  async function save(): Promise<void> {
    const result = await pavu.saveDeskFile(id, nameOf(path));
    // A success without a value leaves the note as it stands; only an error or a saved place
    // changes it.
    if (!result.ok) setNote(result.error);
    else if (result.value) setNote(`Saved to ${result.value}`);
  }

  return (
    <>
      <SheetHeader onClose={onClose}>
        <div className="flex items-start gap-3">
          <IconButton label="Back to finished work" autoFocus onClick={onBack}>
            <ArrowLeftIcon />
          </IconButton>
          <div className="-mt-1 min-w-0">
            <h1 className="truncate font-semibold text-[15px]">{nameOf(path)}</h1>
            <p className="truncate text-[11px] text-pavu-text-tertiary leading-4">{`${path} · ${sizeLabel(size)}`}</p>
          </div>
        </div>
      </SheetHeader>
      <SheetBody>
        <FileText file={file} text={text} />
      </SheetBody>
      <SheetFooter>
        {note && (
          <p role="status" title={note} className="truncate text-[12px] text-pavu-text-secondary">
            {note}
          </p>
        )}
        <Button disabled={!hasContent} onClick={save}>
          Save to Mac
        </Button>
      </SheetFooter>
    </>
  );
}

/** `text` is undefined until it has been read. */
function FileText({ file, text }: { file: DeskFile; text: string | null | undefined }) {
  // Has to be tested first: a file without content is not read, so its `text` stays undefined and
  // the loading block would never go away.
  if (!file.hasContent) return <EmptyLine>This file is too large to send back from the Desk.</EmptyLine>;
  if (text === undefined) return <LoadingBlock height={placeholderHeight} />;
  if (text === null) return <EmptyLine>This file isn't text, so there's no preview. Save it to open it.</EmptyLine>;
  // Prose gets the proportional face: `text/markdown` and `text/plain` match, while `text/css` is
  // set in monospace.
  const face = /markdown|plain/.test(file.mime) ? 'font-sans' : 'font-mono text-[12px]';
  return <pre className={clsx('select-text whitespace-pre-wrap rounded-xl bg-black/25 px-3.5 py-3', face)}>{text}</pre>;
}
