/*
 * Shows a spark's files as a wrapping row of small chips. FileChips decides how many are visible
 * and passes the shared actions down, and each chip previews or opens its file on click. Two more
 * actions, reveal and copy, take the place of the size while the chip is hovered or holds the
 * focus.
 */
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { CopyIcon, FileIcon, FolderIcon } from '@renderer/shared/icons';
import { type ReactNode, useState } from 'react';
import { formatBytes } from '../formatters';
import { fileName, isPreviewable } from './artifactKinds';
import type { FileActions } from './useFileActions';

const defaultLimit = 8;
/** For the chips that stand beside or inside the thread. */
export const shortChipLimit = 4;

interface FileChipsProps {
  files: readonly AgentArtifact[];
  actions: FileActions;
  limit?: number;
}

export function FileChips({ files, actions, limit = defaultLimit }: FileChipsProps) {
  // Must stay above the early return below, because React needs the same hooks to run on every
  // render, with or without files.
  const [isExpanded, setIsExpanded] = useState(false);
  // With no files nothing is rendered, not even an empty row that would take up a gap in the
  // parent's layout.
  if (files.length === 0) return null;
  return (
    <div className="flex flex-wrap items-center gap-1.5">
      {(isExpanded ? files : files.slice(0, limit)).map((file) => (
        <FileChip key={file.path} file={file} actions={actions} />
      ))}
      {files.length > limit && (
        <TextButton className="h-7 px-1.5" onClick={() => setIsExpanded(!isExpanded)}>
          {isExpanded ? 'Fewer' : `+${files.length - limit} more`}
        </TextButton>
      )}
    </div>
  );
}

function FileChip({ file, actions }: { file: AgentArtifact; actions: FileActions }) {
  // Decides both the click and the tooltip: a file that cannot be previewed here is opened
  // instead, and its tooltip then makes no mention of a preview.
  const canPreview = isPreviewable(file);
  const size = formatBytes(file.sizeBytes);
  return (
    <div className="group relative flex h-7 max-w-60 items-center rounded-lg border border-pavu-border bg-white/4 transition-colors hover:border-pavu-border-strong">
      <button
        type="button"
        title={`${file.relativePath} · ${size}${canPreview ? ' · click to preview' : ''}`}
        onClick={() => (canPreview ? actions.preview(file) : actions.open(file))}
        className="flex h-full min-w-0 items-center gap-1.5 rounded-lg px-2 text-[12px] -outline-offset-2"
      >
        <FileIcon size={12} className="text-pavu-text-tertiary" />
        <span className="truncate">{fileName(file.relativePath)}</span>
        {/* Keeps the actions' room: a chip that grew under the pointer could wrap away from it. */}
        <span className="min-w-9 shrink-0 text-right text-[11px] text-pavu-text-tertiary group-focus-within:invisible group-hover:invisible">
          {size}
        </span>
      </button>
      <span className="absolute right-0.5 hidden group-focus-within:flex group-hover:flex">
        <ChipAction label="Show in Finder" onClick={() => actions.reveal(file)}>
          <FolderIcon size={12} />
        </ChipAction>
        <ChipAction label="Copy to…" onClick={() => actions.copy(file)}>
          <CopyIcon />
        </ChipAction>
      </span>
    </div>
  );
}

/**
 * The icon inside carries no text, so the label serves as both the accessible name and the
 * tooltip. These buttons sit beside the chip's main button and not within it, since buttons must
 * not be nested.
 */
function ChipAction({ label, onClick, children }: { label: string; onClick(): void; children: ReactNode }) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      onClick={onClick}
      className="grid size-5.5 place-items-center rounded-md text-pavu-text-secondary -outline-offset-2 hover:bg-white/10 hover:text-pavu-text-primary"
    >
      {children}
    </button>
  );
}
