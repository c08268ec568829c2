/*
 * Shows a pill with an optional title and a button that calls `onClose`. The component renders
 * once per change of props, while `placePill` moves the element directly through the parent's ref,
 * without a render.
 */
import { HideIcon } from '@renderer/shared/icons';
import type { Ref } from 'react';
import type { StageBounds } from '../frameInfo';
import { pillPosition } from './freeStageLayout';

interface TitlePillProps {
  ref: Ref<HTMLDivElement>;
  title: string | undefined;
  onClose(): void;
}

/** Hidden until `placePill` has placed it. */
export function TitlePill({ ref, title, onClose }: TitlePillProps) {
  return (
    <div
      ref={ref}
      style={{ opacity: 0, visibility: 'hidden' }}
      className="overlay-glass pointer-events-auto absolute top-0 left-0 flex h-[34px] items-center whitespace-nowrap rounded-full px-1 text-pavu-glass-text text-[13px] transition-[opacity,visibility] duration-200"
    >
      {title && <span className="max-w-[260px] truncate pr-1.5 pl-2.5 font-medium">{title}</span>}
      <button
        type="button"
        onClick={onClose}
        className="flex h-6 items-center gap-1 rounded-full px-2.5 text-[12px] text-pavu-text-secondary transition-colors hover:bg-white/10 hover:text-white"
      >
        <HideIcon />
        Clear
      </button>
    </div>
  );
}

export function placePill({ style }: HTMLElement, bounds: StageBounds | null, stageHeight: number): void {
  style.opacity = bounds ? '1' : '0';
  // An element with no opacity could still be clicked and focused, so it is hidden as well.
  // `inherit` rather than `visible` lets a hidden ancestor keep the pill hidden.
  style.visibility = bounds ? 'inherit' : 'hidden';
  // The old transform stays, so the pill fades out in place.
  if (!bounds) return;
  const { x, y } = pillPosition(bounds, stageHeight);
  // The second translation centres the pill on `x`, whatever its title's width.
  style.transform = `translate(${x}px, ${y}px) translateX(-50%)`;
}
