/*
 * Presents one file as a card with its name and facts, a short peek at its content and a row of
 * actions. The preview is fetched here through useFilePreview and drives both the facts line and
 * the peek, so the card first appears without them and grows when the content arrives. Clicking
 * the peek or the preview action sets the previewed file through the shared actions, which leaves
 * the full view to whoever reads that state.
 */
import type { AgentArtifact, ArtifactPreview } from '@common/sparks/agentFiles';
import { countOf, cutTo } from '@common/text';
import { Button } from '@renderer/shared/controls/Button';
import { CopyIcon, ExpandIcon, ExternalIcon, FileIcon, FolderIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { ComponentProps } from 'react';
import { formatAgo, formatBytes } from '../formatters';
import { fileName, isPreviewable } from './artifactKinds';
import { CsvTable } from './CsvTable';
import type { FileActions } from './useFileActions';
import { useFilePreview } from './useFilePreview';

const peekRows = 4;
/**
 * In characters. The peek is also clamped to six lines by its styling, so this mainly keeps a long
 * text out of the DOM.
 */
const peekLength = 600;

/** The file that a finished spark's result is in. */
export function MainFileCard({ file, actions }: { file: AgentArtifact; actions: FileActions }) {
  const preview = useFilePreview(actions.agentId, file);
  // Stays null while the preview loads and for every other kind, so the row and column counts show
  // up only for a table that has arrived.
  const table = preview?.kind === 'csv' ? preview : null;
  // Counts totalRows and not the rows in the preview, which may be fewer. An empty list adds
  // nothing to the joined line, which then holds just the size and the age.
  const shape = table ? [countOf(table.totalRows, 'row'), countOf(table.header.length, 'column')] : [];

  return (
    <div className="overflow-clip rounded-2xl border border-white/10 bg-white/3">
      <div className="flex items-center gap-3 px-3.5 py-3">
        <span className="grid size-9 shrink-0 place-items-center rounded-[10px] bg-pavu-success/14 text-pavu-success">
          <FileIcon size={17} />
        </span>
        <div className="min-w-0 flex-1">
          <p className="truncate font-semibold text-[14px] leading-5">{fileName(file.relativePath)}</p>
          <p className="truncate text-[12px] text-pavu-text-tertiary">
            {[...shape, formatBytes(file.sizeBytes), formatAgo(file.modifiedAt)].join(' · ')}
          </p>
        </div>
        <Button size="sm" onClick={() => actions.open(file)}>
          Open <ExternalIcon />
        </Button>
      </div>
      {preview && <Peek preview={preview} onExpand={() => actions.preview(file)} />}
      <div className="flex gap-0.5 border-white/6 border-t p-1.5">
        <FileAction onClick={() => actions.reveal(file)}>
          <FolderIcon /> Show in Finder
        </FileAction>
        <FileAction onClick={() => actions.copy(file)}>
          <CopyIcon /> Copy to…
        </FileAction>
        {isPreviewable(file) && (
          <FileAction className="ml-auto" onClick={() => actions.preview(file)}>
            {table ? `See all ${countOf(table.totalRows, 'row')}` : 'Preview'} <ExpandIcon size={11} />
          </FileAction>
        )}
      </div>
    </div>
  );
}

/**
 * Draws nothing for an unsupported file, so the card closes up to its header and actions.
 * Otherwise the whole peek is one button, cut to 4 table rows or 600 characters of text.
 */
function Peek({ preview, onExpand }: { preview: ArtifactPreview; onExpand(): void }) {
  if (preview.kind === 'unsupported') return null;
  return (
    <button
      type="button"
      title="See the whole file"
      aria-label="See the whole file"
      onClick={onExpand}
      className="block w-full overflow-hidden border-white/6 border-t bg-black/20 text-left -outline-offset-2 transition-colors hover:bg-black/5"
    >
      {preview.kind === 'csv' ? (
        <CsvTable preview={preview} maxRows={peekRows} isCompact />
      ) : (
        <span
          className={clsx(
            'wrap-anywhere mx-3.5 my-2.5 line-clamp-6 whitespace-pre-wrap text-pavu-text-secondary leading-[19px]',
            preview.isMarkdown ? 'text-[12.5px]' : 'font-mono text-[11.5px]',
          )}
        >
          {cutTo(preview.text, peekLength)}
        </span>
      )}
    </button>
  );
}

/**
 * The className is taken out first so that it adds to the shared styling. Left in the spread, it
 * would replace that styling altogether.
 */
function FileAction({ className, ...buttonProps }: ComponentProps<'button'>) {
  return (
    <button
      type="button"
      className={clsx(
        'flex h-7 items-center gap-1.5 rounded-lg px-2 font-medium text-[12px] text-pavu-text-secondary transition-colors hover:bg-white/6 hover:text-pavu-text-primary',
        className,
      )}
      {...buttonProps}
    />
  );
}
