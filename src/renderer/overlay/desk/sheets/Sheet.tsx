/*
 * Holds the building blocks from which the desk's sheets are put together: the panel itself, its
 * header, scrolling body and footer, and small lines for problems, notes, empty lists and loading.
 * The panel is a full-height column in which the body takes the space that is left and scrolls, so
 * header and footer stay in view. None of the pieces keeps state.
 */
import { CloseIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import { IconButton } from '../../controlCenter/blocks/IconButton';

/**
 * In pixels, as React reads a bare number in `style`.
 */
export const sheetWidth = 380;

/** The panel along the right edge of the Desk. While it is deaf, a press reaches neither it nor what lies behind it. */
export function Sheet({ label, isDeaf, children }: { label: string; isDeaf?: boolean; children: ReactNode }) {
  // `inert` sits on the inner div and not on the panel, because an inert element lets presses
  // through to what is behind it. The panel itself still catches them. `contents` gives that div
  // no box, so the children remain direct flex items of the column.
  return (
    <aside
      aria-label={label}
      className="absolute inset-y-0 right-0 flex flex-col rounded-tl-3xl border-white/8 border-t border-l bg-pavu-surface shadow-[-24px_0_48px_-24px_black] motion-safe:animate-pavu-rise"
      style={{ width: sheetWidth }}
    >
      <div inert={isDeaf} className="contents">
        {children}
      </div>
    </aside>
  );
}

export function SheetHeader({ onClose, children }: { onClose(): void; children: ReactNode }) {
  return (
    <header className="flex items-start gap-3 px-5 pt-4.5 pb-3">
      <div className="min-w-0 flex-1">{children}</div>
      <IconButton label="Close" onClick={onClose}>
        <CloseIcon />
      </IconButton>
    </header>
  );
}

/** A long heading scrolls and is never cut: it may be the whole of a question, or what the user is asked to allow. */
export function SheetHeading({ subline, children }: { subline?: string; children: ReactNode }) {
  return (
    <>
      <h1 className="wrap-anywhere max-h-33 overflow-y-auto font-semibold text-[18px] leading-6 tracking-tight">
        {children}
      </h1>
      {subline && <p className="mt-0.5 text-[12px] text-pavu-text-secondary leading-4.5">{subline}</p>}
    </>
  );
}

/**
 * `className` is taken out and merged, so a caller adds to the scrolling classes and cannot
 * replace them. Without `min-h-0` the body would not shrink below its content, and would push the
 * footer out instead of scrolling.
 */
export function SheetBody({ className, ...blockProps }: ComponentProps<'div'>) {
  return (
    <div
      className={clsx('scrolled-edge wrap-anywhere min-h-0 flex-1 overflow-y-auto px-5 pb-4', className)}
      {...blockProps}
    />
  );
}

export function SheetFooter({ children }: { children: ReactNode }) {
  return <footer className="flex flex-col gap-2 border-white/6 border-t px-5 pt-3 pb-4">{children}</footer>;
}

/**
 * Renders nothing for null, which lets a wrapper styled with `empty:hidden` collapse.
 */
export function ProblemLine({ problem }: { problem: string | null }) {
  return (
    problem && (
      <p role="alert" className="wrap-anywhere rounded-xl bg-pavu-danger/10 px-3 py-1.5 text-[12px] text-pavu-danger">
        {problem}
      </p>
    )
  );
}

export function FinePrint({ children }: { children: ReactNode }) {
  return <p className="text-[11.5px] text-pavu-text-tertiary leading-4">{children}</p>;
}

export function EmptyLine({ children }: { children: ReactNode }) {
  return <p className="px-6 py-14 text-center text-pavu-text-tertiary">{children}</p>;
}

export function LoadingBlock({ height }: { height: number }) {
  return <div className="rounded-xl bg-white/5 motion-safe:animate-pulse" style={{ height }} />;
}
