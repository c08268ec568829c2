/*
 * Centres a short message in the space left in a pane, under an optional icon and heading.
 */
import type { IconProps } from '@renderer/shared/icons';
import type { ComponentType, ReactNode } from 'react';

interface EmptyPaneProps {
  /**
   * The component itself, not an element, so that the pane sets its size.
   */
  icon?: ComponentType<IconProps>;
  heading?: string;
  children: ReactNode;
}

/** A few words in the middle of a pane that has nothing else to show. */
export function EmptyPane({ icon: Icon, heading, children }: EmptyPaneProps) {
  // The status role lets screen readers announce the words without moving the focus.
  return (
    <div role="status" className="flex flex-1 flex-col items-center justify-center px-10 pb-16 text-center">
      {Icon && (
        <span className="mb-4 grid size-14 place-items-center rounded-full bg-linear-to-br from-pavu-violet/25 to-pavu-cyan/12 text-pavu-periwinkle inset-ring inset-ring-white/12">
          <Icon size={22} />
        </span>
      )}
      {heading && <h1 className="mb-1.5 font-semibold text-[19px] tracking-tight">{heading}</h1>}
      <p className="wrap-anywhere max-w-[380px] text-balance text-[13.5px] text-pavu-text-secondary leading-[21px]">
        {children}
      </p>
    </div>
  );
}
