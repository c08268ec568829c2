import { bringIntoView } from '@renderer/shared/dom/scrolling';
import { useOutsideClose } from '@renderer/shared/hooks/useOutsideClose';
import clsx from 'clsx';
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';

const popoverClassName =
  'absolute top-full z-20 mt-1.5 cursor-default scroll-my-3 rounded-2xl border border-pavu-border-strong bg-pavu-surface-raised p-1.5 shadow-[0_16px_40px_-8px_rgb(0_0_0/0.7)] motion-safe:animate-pavu-fade-in';

interface PopoverProps {
  /** Renders the button, which spreads what it is given. */
  button(toggle: { 'aria-expanded': boolean; onClick(): void }): ReactNode;
  /** The edge of the button that the panel lines up with. */
  align: 'left' | 'right';
  width: number;
  children(close: () => void): ReactNode;
}

/** A floating panel under its button. Its content starts afresh each time that it opens. */
export function Popover({ button, align, width, children }: PopoverProps) {
  const [isOpen, setIsOpen] = useState(false);
  const holderRef = useRef<HTMLDivElement>(null);
  useOutsideClose(holderRef, isOpen, () => setIsOpen(false));

  function close() {
    setIsOpen(false);
    holderRef.current?.querySelector('button')?.focus();
  }

  function closeOnEscape(event: KeyboardEvent) {
    if (!isOpen || event.key !== 'Escape') return;
    event.stopPropagation();
    close();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the keys of the controls inside it
    <div ref={holderRef} className="relative flex shrink-0" onKeyDown={closeOnEscape}>
      {button({ 'aria-expanded': isOpen, onClick: () => setIsOpen(!isOpen) })}
      {isOpen && (
        <div
          ref={bringIntoView}
          style={{ width }}
          className={clsx(popoverClassName, align === 'left' ? 'left-0' : 'right-0')}
        >
          {children(close)}
        </div>
      )}
    </div>
  );
}

export const popoverItemClassName =
  'flex h-8 w-full items-center gap-2 rounded-[10px] px-2.5 text-left text-[12.5px] -outline-offset-2 transition-colors hover:bg-white/8';
