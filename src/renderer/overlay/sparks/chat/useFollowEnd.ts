import { type UIEvent, useLayoutEffect, useRef } from 'react';

const nearEndDistance = 40;

/**
 * Keeps the end of a working spark's history in view, until the user scrolls away from it.
 * A settled spark opens at the top, where its outcome stands, and each new `callToAct` (a question, a reason
 * to resume) brings the top back, since it shows nowhere else. `contentKey` changes whenever the history grows.
 */
export function useFollowEnd(isWorking: boolean, callToAct: string | undefined, contentKey: string) {
  const scrollerRef = useRef<HTMLDivElement>(null);
  const isPinned = useRef(false);

  useLayoutEffect(() => {
    if (isWorking) isPinned.current = true;
  }, [isWorking]);

  useLayoutEffect(() => {
    if (!callToAct) return;
    isPinned.current = false;
    scrollerRef.current?.scrollTo({ top: 0 });
  }, [callToAct]);

  useLayoutEffect(() => {
    const scroller = scrollerRef.current;
    if (isPinned.current) scroller?.scrollTo({ top: scroller.scrollHeight });
  }, [contentKey, isWorking]);

  return {
    scrollerRef,
    onScroll({ currentTarget: { scrollHeight, scrollTop, clientHeight } }: UIEvent) {
      isPinned.current = scrollHeight - scrollTop - clientHeight < nearEndDistance;
    },
    pin() {
      isPinned.current = true;
    },
  };
}
