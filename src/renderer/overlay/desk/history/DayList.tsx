/*
 * Draws a paged list in sections by day and drives its paging from a paragraph below the last
 * item. Items, loading flag and problem come from the list's own store, so whatever its owner
 * loads shows up here too. The first page is up to that owner, since an empty list is not watched.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { EmptyLine, ProblemLine, SheetBody } from '../sheets/Sheet';
import { groupHistoryByDay } from './historyLabels';
import type { PagedList } from './pagedList';

interface DayListProps<Item> {
  list: PagedList<Item>;
  emptyLine: string;
  timeOf(item: Item): string;
  children(item: Item): ReactNode;
}

/** Items under their days. The next page is loaded when the end comes into view. */
export function DayList<Item extends { id: string }>({ list, emptyLine, timeOf, children }: DayListProps<Item>) {
  const { items, isLoading, problem } = useStore(list.state);
  const end = useRef<HTMLParagraphElement>(null);

  // The end is watched afresh after each page, so a page that leaves it in view brings the next one.
  useEffect(() => {
    // The end of an empty list would be in view at once, and watching it would ask for a next page
    // before there is a first.
    if (items.length === 0 || !end.current) return;
    // Several changes can arrive in one call, oldest first, so the last entry tells where the end
    // is now.
    const observer = new IntersectionObserver((entries) => entries.at(-1)?.isIntersecting && void list.loadMore());
    observer.observe(end.current);
    // Without this, observers from earlier pages would stay on the same paragraph and one scroll
    // would ask for more several times.
    return () => observer.disconnect();
  }, [list, items]);

  return (
    <>
      <div className="px-5 pb-2 empty:hidden">
        <ProblemLine problem={problem} />
      </div>
      <SheetBody className="px-3!">
        {items.length === 0 && !isLoading && !problem && <EmptyLine>{emptyLine}</EmptyLine>}
        {groupHistoryByDay(items, timeOf).map((group) => (
          <section key={group.items[0].id}>
            <PaneSectionLabel className="sticky top-0 z-1 bg-pavu-surface px-2 pt-2 pb-0.5">
              {group.label}
            </PaneSectionLabel>
            <ul>
              {group.items.map((item) => (
                <li key={item.id}>{children(item)}</li>
              ))}
            </ul>
          </section>
        ))}
        <p ref={end} className="h-6 text-center text-[11.5px] text-pavu-text-tertiary">
          {isLoading && 'Loading…'}
        </p>
      </SheetBody>
    </>
  );
}
