import type { ReactNode } from 'react';
import { CloseBoxButton } from '../blocks/IconButton';
import type { DragHandle } from '../dragHandle';

/** The bar above a detail pane: the view's title area, and the button that closes the box. */
export function DetailTopBar({ dragHandle, children }: { dragHandle: DragHandle; children?: ReactNode }) {
  return (
    <div {...dragHandle} className="flex h-19 shrink-0 items-center gap-3 pr-5 pl-7">
      <div className="flex min-w-0 flex-1 items-center gap-3">{children}</div>
      <CloseBoxButton />
    </div>
  );
}
