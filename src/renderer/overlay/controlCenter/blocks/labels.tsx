import clsx from 'clsx';
import type { ReactNode } from 'react';

const captionClassName = 'section-caption text-pavu-text-tertiary';

/** The caption above a group of settings. */
export function GroupLabel({ children }: { children: ReactNode }) {
  return <h2 className={clsx(captionClassName, 'mb-2')}>{children}</h2>;
}

interface PaneSectionLabelProps {
  children: ReactNode;
  className?: string;
  trailing?: ReactNode;
}

/** The caption of a section in a view's pane. */
export function PaneSectionLabel({ children, className, trailing }: PaneSectionLabelProps) {
  return (
    <div className={clsx(captionClassName, 'flex items-center gap-2', className)}>
      <h2>{children}</h2>
      {trailing}
    </div>
  );
}
