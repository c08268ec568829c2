/*
 * Draws the tabs as a sideways scrolling row with an arrow at each end when they don't fit.
 * useOverflow measures the row, and its answer decides the arrows, the faded edges and when the
 * old scroll position is restored. A change of tab later scrolls the current one to the middle.
 * The position is shared by the whole module, so a newly mounted row carries on from the previous
 * one.
 */
import { adoptLostFocus } from '@renderer/shared/dom/focus';
import { scrollBehavior } from '@renderer/shared/dom/scrolling';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import { ChevronIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useLayoutEffect, useRef } from 'react';
import type { ControlCenterTab } from '../availability';
import { IconButton } from '../blocks/IconButton';
import { moveTabFocus, type TabListProps } from './tabKeyboard';
import { restingClassName, selectedClassName, tabLooks } from './tabLooks';
import { useOverflow } from './useOverflow';

const tabScrollStepPx = 140;
const edgeFadePx = 28;
/** A little longer than the tabs take to change their widths. */
const recenterDelayMs = 220;

/** Every view draws a row of its own. Each starts where the last one stood, so that the tabs stay under the pointer. */
let lastScrollLeft = 0;

/** The tabs of a view's left column: icons in a row that scrolls, the current one with its label. */
export function ColumnTabRow({ tabs, current, onSelect }: TabListProps) {
  const rowRef = useRef<HTMLDivElement>(null);
  const { left, right } = useOverflow(rowRef);
  // Both arrows come and go together. At an end the arrow there turns invisible but keeps its
  // place, so the row's width doesn't jump.
  const isOverflowing = left || right;
  const scrollBy = (step: number) => rowRef.current?.scrollBy({ left: step, behavior: scrollBehavior() });

  // A layout effect sets the position before the browser paints, so the row isn't seen at its
  // start first. It waits for the overflow, since a row that fits has nowhere to scroll.
  useLayoutEffect(() => {
    if (isOverflowing) rowRef.current?.scrollTo({ left: lastScrollLeft });
  }, [isOverflowing]);

  // The wait matters because centerTab reads the button's width, which is still changing while the
  // label opens.
  useTimeout(current, recenterDelayMs, () => centerTab(rowRef.current, current));

  // The arrows stand outside the `tablist` element, because moveTabFocus treats every button
  // inside it as a tab.
  return (
    <div className="mb-3 flex shrink-0 items-center gap-1 px-3">
      {isOverflowing && <Arrow side="left" hasMore={left} onClick={() => scrollBy(-tabScrollStepPx)} />}
      <div
        ref={rowRef}
        role="tablist"
        aria-label="Views"
        onKeyDown={moveTabFocus}
        onScroll={({ currentTarget }) => {
          lastScrollLeft = currentTarget.scrollLeft;
        }}
        className="relative min-w-0 flex-1 overflow-x-auto overscroll-contain [scrollbar-width:none]"
        style={isOverflowing ? { maskImage: edgeFade(left, right) } : undefined}
      >
        <div className="flex w-max gap-0.5">
          {tabs.map((tab) => (
            <Tab key={tab} tab={tab} isCurrent={tab === current} onSelect={onSelect} />
          ))}
        </div>
      </div>
      {isOverflowing && <Arrow side="right" hasMore={right} onClick={() => scrollBy(tabScrollStepPx)} />}
    </div>
  );
}

function Tab({
  tab,
  isCurrent,
  onSelect,
}: { tab: ControlCenterTab; isCurrent: boolean } & Pick<TabListProps, 'onSelect'>) {
  // Tabs other than the current one show just an icon, so the label also goes into `aria-label`
  // and `title`.
  const { label, Icon } = tabLooks[tab];
  return (
    <button
      ref={isCurrent ? adoptLostFocus : undefined}
      type="button"
      role="tab"
      data-tab={tab}
      aria-selected={isCurrent}
      aria-label={label}
      title={label}
      onClick={() => onSelect(tab)}
      className={clsx(
        'flex h-8 items-center justify-center gap-1.5 overflow-clip rounded-[10px] font-semibold text-[12px] -outline-offset-2 duration-200 [interpolate-size:allow-keywords] motion-safe:transition-[width,padding,color]',
        isCurrent ? ['w-max px-3', selectedClassName] : ['w-9', restingClassName],
      )}
    >
      <Icon size={15} />
      {isCurrent && label}
    </button>
  );
}

function Arrow({ side, hasMore, onClick }: { side: 'left' | 'right'; hasMore: boolean; onClick(): void }) {
  return (
    <IconButton
      label={side === 'left' ? 'Earlier tabs' : 'More tabs'}
      disabled={!hasMore}
      onClick={onClick}
      className="size-5 disabled:pointer-events-none disabled:opacity-0"
    >
      <ChevronIcon size={11} className={side === 'left' ? 'rotate-180' : undefined} />
    </IconButton>
  );
}

function centerTab(row: HTMLElement | null, tab: ControlCenterTab): void {
  const button = row?.querySelector<HTMLElement>(`[data-tab="${tab}"]`);
  if (!row || !button) return;
  // `offsetLeft` counts from the row because the row is positioned. A 90px tab at 300 in a 200px
  // row gives 300 + (90 - 200) / 2 = 245; the browser clamps targets beyond either end.
  row.scrollTo({ left: button.offsetLeft + (button.offsetWidth - row.clientWidth) / 2, behavior: scrollBehavior() });
}

function edgeFade(left: boolean, right: boolean): string {
  const edge = (hasMore: boolean) => (hasMore ? 'transparent' : 'black');
  // With more on the left alone, the mask runs from transparent to black over the first 28px and
  // stays black to the right edge.
  return `linear-gradient(to right, ${edge(left)}, black ${edgeFadePx}px calc(100% - ${edgeFadePx}px), ${edge(right)})`;
}
