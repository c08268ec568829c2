/*
 * Draws a file as one wide button with its name, path and size, and leaves opening it to `onOpen`.
 * A file at `out/report.md` with the detail `Sum up` reads `report.md`, and below it
 * `out/report.md · Sum up`.
 */
import type { DeskFile } from '@common/desk/deskTask';
import { FileIcon } from '@renderer/shared/icons';
import { nameOf } from '../addresses';
import { sizeLabel } from './historyLabels';

/**
 * An empty `detail` counts as none, so the path then stands without a separator.
 */
export function FileRow({ file: { path, size }, detail, onOpen }: { file: DeskFile; detail?: string; onOpen(): void }) {
  return (
    <button
      type="button"
      onClick={onOpen}
      className="flex w-full items-center gap-2.5 rounded-xl px-2 py-1.5 text-left -outline-offset-2 transition-colors hover:bg-white/5"
    >
      <span className="grid size-8 shrink-0 place-items-center rounded-lg bg-pavu-indigo/15 text-pavu-periwinkle">
        <FileIcon size={15} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{nameOf(path)}</span>
        <span className="block truncate text-[11px] text-pavu-text-tertiary leading-4">
          {detail ? `${path} · ${detail}` : path}
        </span>
      </span>
      <span className="shrink-0 text-[11px] text-pavu-text-tertiary tabular-nums">{sizeLabel(size)}</span>
    </button>
  );
}
