/*
 * Writes a card's header, title and subtitle on a fixed schedule that counts from the card's
 * reveal. The header fades in, while the other two are written by hand with seeds made from the
 * paper's id, so a new render gives them the same seed.
 */
import { useState } from 'react';
import { titleWriteMs } from './cardPen';
import { headerBaseline, type TitleBlock, titleLeft } from './layout/titleBlock';
import type { PaperCardProps } from './paperCardProps';
import { captionFontFamily } from './style/fonts';
import { hashSeed } from './style/hashSeed';
import { mutedInkColor, strokeColor } from './style/palette';
import { fadeIn } from './views/viewTiming';
import { WrittenView } from './views/WrittenView';

/** From the card's own start. */
const schedule = {
  header: { startMs: 40, durationMs: 360 },
  title: { startMs: 120, durationMs: titleWriteMs },
  subtitle: { startMs: 640, durationMs: 600 },
};
const headerType = { fontFamily: captionFontFamily, fontSize: 12.5, fontWeight: 600, letterSpacing: 1.8 };

export function CardTitles(
  props: Pick<PaperCardProps, 'paper' | 'reveal' | 'isReducedMotion'> & { titles: TitleBlock },
) {
  const { paper, reveal, isReducedMotion, titles } = props;
  // Read once, on mount. A fresh reading on each render would change the delays of animations
  // already running.
  const [shownAtMs] = useState(() => performance.now());
  const timingOf = (line: keyof typeof schedule) => {
    const { startMs, durationMs } = schedule[line];
    // With a reveal at 1000 and a mount at 1100, the title waits 20 ms. The header gets -60, as it
    // was due before the mount.
    return { delayMs: reveal.startMs + startMs - shownAtMs, durationMs, isReducedMotion };
  };
  const header = timingOf('header');

  return (
    <>
      {paper.header && (
        <text
          x={titleLeft}
          y={headerBaseline}
          fill={mutedInkColor}
          {...headerType}
          style={fadeIn(header.durationMs, header.delayMs)}
        >
          {paper.header.toUpperCase()}
        </text>
      )}
      <WrittenView
        written={titles.title}
        color={strokeColor('ink')}
        seed={hashSeed(`${paper.id}-title`)}
        timing={timingOf('title')}
      />
      {titles.subtitle && (
        <WrittenView
          written={titles.subtitle}
          color={mutedInkColor}
          seed={hashSeed(`${paper.id}-subtitle`)}
          timing={timingOf('subtitle')}
        />
      )}
    </>
  );
}
