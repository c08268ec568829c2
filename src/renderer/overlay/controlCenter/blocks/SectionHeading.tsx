/*
 * Draws the heading at the top of a section: a small line, the title and, where one is given, a
 * subtitle.
 */
import { Eyebrow } from '@renderer/shared/decoration/Eyebrow';
import type { ReactNode } from 'react';

interface SectionHeadingProps {
  eyebrow: string;
  title: string;
  subtitle?: ReactNode;
}

export function SectionHeading({ eyebrow, title, subtitle }: SectionHeadingProps) {
  // Without a subtitle there is no paragraph at all, so its top margin leaves no gap.
  return (
    <header className="mb-6">
      <Eyebrow>{eyebrow}</Eyebrow>
      <h1 className="mt-3 font-semibold text-[26px] leading-8 tracking-tight">{title}</h1>
      {subtitle && (
        <p className="mt-1.5 max-w-[520px] text-pretty text-[14px] text-pavu-text-secondary leading-[21px]">
          {subtitle}
        </p>
      )}
    </header>
  );
}
