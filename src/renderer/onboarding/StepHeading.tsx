/*
 * Lays out a heading block from an eyebrow, a title and an optional subtitle, using only its
 * props.
 */
import { Eyebrow } from '@renderer/shared/decoration/Eyebrow';
import clsx from 'clsx';
import type { ReactNode } from 'react';

interface StepHeadingProps {
  eyebrow: string;
  title: ReactNode;
  subtitle?: ReactNode;
  isCentered?: boolean;
}

/**
 * Centred unless the caller passes false, as the mic check does beside its orb. Without a subtitle
 * the paragraph is left out, margin included.
 */
export function StepHeading({ eyebrow, title, subtitle, isCentered = true }: StepHeadingProps) {
  return (
    <div className={clsx('flex flex-col', isCentered && 'items-center text-center')}>
      <Eyebrow>{eyebrow}</Eyebrow>
      <h1 className="mt-3 font-semibold text-[34px] leading-[1.12] tracking-tight">{title}</h1>
      {subtitle && (
        <p className="mt-2.5 max-w-[520px] text-balance text-[15px] text-pavu-text-secondary leading-[22px]">
          {subtitle}
        </p>
      )}
    </div>
  );
}
