/*
 * Draws ready-made nodes as a bulleted list. Each dot sits in a box one line high, so it stays
 * centred on the first line when an item wraps.
 */
import { byPosition } from '@renderer/shared/byPosition';
import clsx from 'clsx';
import type { ReactNode } from 'react';

export function BulletList({ items, className }: { items: ReactNode[]; className?: string }) {
  return (
    <ul className={clsx('flex select-text flex-col gap-[0.4em]', className)}>
      {byPosition(items).map(([key, item]) => (
        <li key={key} className="flex gap-[0.6em]">
          <span className="flex h-lh items-center">
            <span className="size-[0.34em] rounded-full bg-pavu-indigo" />
          </span>
          <span className="wrap-anywhere min-w-0">{item}</span>
        </li>
      ))}
    </ul>
  );
}
