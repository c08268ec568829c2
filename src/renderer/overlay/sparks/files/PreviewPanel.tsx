/*
 * Lays the full preview of one file over its surroundings, with the file's name, an Open button
 * and a way to close it. The panel keeps no state of its own: the preview comes from
 * useFilePreview, and closing goes through the shared actions, which clear the previewed path.
 * PreviewBody then picks the layout by the kind of preview.
 */
import type { AgentArtifact, ArtifactPreview } from '@common/sparks/agentFiles';
import { countOf } from '@common/text';
import { Button } from '@renderer/shared/controls/Button';
import { useEscape } from '@renderer/shared/hooks/useEscape';
import { CloseIcon, ExternalIcon, FileIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { CsvTable } from './CsvTable';
import type { FileActions } from './useFileActions';
import { useFilePreview } from './useFilePreview';

/**
 * Shared by the loading text, the reason a file cannot be shown and the note about missing rows,
 * so that all three look alike.
 */
const remarkClassName = 'px-3.5 py-3 text-[12px] text-pavu-text-tertiary';

export function PreviewPanel({ file, actions }: { file: AgentArtifact; actions: FileActions }) {
  const { agentId, closePreview } = actions;
  const preview = useFilePreview(agentId, file);
  // Gives the Escape key the same effect as the close button.
  useEscape(closePreview);

  return (
    <section
      aria-label={`Preview of ${file.relativePath}`}
      className="absolute inset-4 top-0 z-20 flex flex-col overflow-clip rounded-2xl border border-white/12 bg-pavu-surface shadow-pavu-float motion-safe:animate-pavu-fade-in"
    >
      <header className="flex h-12 shrink-0 items-center gap-2 border-white/8 border-b pr-2.5 pl-3.5">
        <FileIcon size={14} className="text-pavu-success" />
        <h2 className="truncate font-semibold text-[13px]">{file.relativePath}</h2>
        {preview?.kind === 'csv' && (
          <span className="shrink-0 text-[12px] text-pavu-text-tertiary">{countOf(preview.totalRows, 'row')}</span>
        )}
        <Button variant="secondary" size="sm" className="ml-auto" onClick={() => actions.open(file)}>
          Open <ExternalIcon />
        </Button>
        <IconButton label="Close preview" onClick={closePreview}>
          <CloseIcon />
        </IconButton>
      </header>
      <div className="min-h-0 flex-1 select-text overflow-auto -outline-offset-2">
        <PreviewBody preview={preview} />
      </div>
    </section>
  );
}

/**
 * A null preview means that none has arrived for this path yet. When the file is rewritten, the
 * earlier preview stays on screen, so the loading text does not flash again.
 */
function PreviewBody({ preview }: { preview: ArtifactPreview | null }) {
  if (!preview) return <p className={remarkClassName}>Loading…</p>;
  // Covers each kind without a default, so that a kind added to the union shows up here as a path
  // without a return value.
  switch (preview.kind) {
    case 'unsupported':
      return <p className={remarkClassName}>{preview.reason}</p>;
    // Text is shown as it stands, with its line breaks kept. Markdown is not rendered, it only
    // gets the proportional font. A cut text ends in an ellipsis on a line of its own.
    case 'text':
      return (
        <p
          className={clsx(
            'wrap-anywhere whitespace-pre-wrap px-4.5 py-4 text-pavu-text-primary/90',
            preview.isMarkdown ? 'text-[13px] leading-[21px]' : 'font-mono text-[12px] leading-[19px]',
          )}
        >
          {preview.text}
          {preview.isTruncated && '\n…'}
        </p>
      );
    // The note appears only if rows were left out: with 900 in total and 200 in the preview, it
    // says that the first 200 of 900 are shown.
    case 'csv':
      return (
        <>
          <CsvTable preview={preview} />
          {preview.totalRows > preview.rows.length && (
            <p className={clsx(remarkClassName, 'sticky left-0')}>
              Showing the first {preview.rows.length} of {preview.totalRows} rows.
            </p>
          )}
        </>
      );
  }
}
