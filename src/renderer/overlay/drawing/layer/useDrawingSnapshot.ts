import { useCallback, useSyncExternalStore } from 'react';
import type { DrawingSnapshot, DrawingStore } from '../store/drawingStore';

/** A beat can erase or recolour hundreds of things, each on a timer of its own. Those due together take one render. */
export function useDrawingSnapshot(store: DrawingStore): DrawingSnapshot {
  const subscribe = useCallback((render: () => void) => subscribeInBatches(store, render), [store]);
  return useSyncExternalStore(subscribe, store.getSnapshot);
}

export function subscribeInBatches(store: Pick<DrawingStore, 'subscribe'>, listener: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = store.subscribe(() => {
    timer ??= setTimeout(() => {
      timer = undefined;
      listener();
    });
  });
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}
