/*
 * Shows a copy's outcome on one line, with the full text in the tooltip because long paths get
 * cut.
 */
import clsx from 'clsx';
import type { CopyNotice } from './useCopyFiles';

export function CopyNoticeLine({ notice: { text, hasFailed } }: { notice: CopyNotice }) {
  return (
    <p
      role="status"
      title={text}
      className={clsx('truncate text-[12px]', hasFailed ? 'text-pavu-danger' : 'text-pavu-success')}
    >
      {text}
    </p>
  );
}
