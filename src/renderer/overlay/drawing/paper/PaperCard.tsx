/*
 * Shows one paper as a positioned card: a dotted sheet, its titles and items in a single SVG, a
 * strip to drag it by and a close button. The layout comes first, since the pen, the height and
 * the content all depend on it. Until there is one, the sheet stands empty at its planned size.
 * When the content needs more height than the card was given, the card grows and reports by how
 * much.
 */
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import { useEffect, useEffectEvent, useId } from 'react';
import { useEntranceDelay } from '../entrance';
import { fadeTransition } from '../timeline';
import { CardContent } from './CardContent';
import { CardTitles } from './CardTitles';
import type { PaperCardProps } from './paperCardProps';
import { handFontFamily } from './style/fonts';
import { mutedInkColor, paperColor, paperDotColor } from './style/palette';
import { useCardPen } from './useCardPen';
import { usePaperLayout } from './usePaperLayout';

/**
 * The strip takes 15% of the card's planned height but at least 44 pixels: 60 for a height of 400,
 * and 44 for 200.
 */
const dragStrip = { leastHeight: 44, share: 0.15 };

/** A white dotted sheet, written and drawn on by hand as its items are revealed. */
export function PaperCard(props: PaperCardProps) {
  const { paper, reveal, fadingSince, isReducedMotion, onClose, onMoveStart, onGrow } = props;
  const { rect, size } = paper;
  const layout = usePaperLayout(props);
  useCardPen(props, layout);

  const heightInUnits = layout?.neededHeight ?? size[1];
  // Height follows from the width, so the box keeps the proportions of the view box. A rect 500
  // wide over 1000 units that need 720 is 360 high.
  const height = (rect.width * heightInUnits) / size[0];
  // With a planned height of 300 that is a growth of 60. Needing less than planned counts as 0,
  // never as a negative growth.
  const growth = Math.max(0, Math.round(height - rect.height));
  // The effect event calls the latest callback without depending on it. A new callback from the
  // parent therefore causes no second report; only a changed growth does, after the first one on
  // mount.
  const reportGrowth = useEffectEvent(onGrow);
  useEffect(() => reportGrowth(growth), [growth]);
  // Held at zero or below: a negative delay starts the CSS animation partway through, and a
  // positive one would hold back a card that is already mounted.
  const entranceDelayMs = Math.min(0, useEntranceDelay(reveal.startMs));

  return (
    <figure
      aria-label={paper.title || 'Paper'}
      data-paper={paper.id}
      className="wb-card pointer-events-auto absolute select-none overflow-clip rounded-[14px]"
      style={{
        left: rect.x,
        top: rect.y,
        width: rect.width,
        height,
        backgroundColor: paperColor,
        animationDelay: `${entranceDelayMs}ms`,
        opacity: fadingSince.has(paper.id) ? 0 : 1,
        transition: fadeTransition,
      }}
    >
      <svg role="presentation" viewBox={`0 0 ${size[0]} ${heightInUnits}`} className="block size-full">
        <DottedSheet />
        {layout && (
          <g
            fill="none"
            strokeLinecap="round"
            strokeLinejoin="round"
            fontFamily={handFontFamily}
            textRendering="geometricPrecision"
          >
            <CardTitles paper={paper} reveal={reveal} isReducedMotion={isReducedMotion} titles={layout} />
            <CardContent {...props} layout={layout} />
          </g>
        )}
      </svg>
      {onMoveStart && (
        <div
          data-paper-handle
          className="absolute top-0 right-12 left-0 cursor-grab touch-none active:cursor-grabbing"
          style={{ height: Math.max(dragStrip.leastHeight, dragStrip.share * rect.height) }}
          onPointerDown={(press) => isPrimaryButton(press) && onMoveStart(press)}
        />
      )}
      <CloseButton onClose={onClose} />
    </figure>
  );
}

function DottedSheet() {
  // References by url(#id) are looked up in the whole document, so each sheet needs ids of its own
  // when several cards are open.
  const [shadeId, dotsId] = [useId(), useId()];
  return (
    <>
      <radialGradient id={shadeId} cx="50%" cy="42%" r="75%">
        <stop offset="0%" stopColor="#ffffff" stopOpacity={0.6} />
        <stop offset="100%" stopColor="#ecece8" stopOpacity={0.35} />
      </radialGradient>
      <pattern id={dotsId} width={22} height={22} patternUnits="userSpaceOnUse">
        <circle cx={11} cy={11} r={1.05} fill={paperDotColor} />
      </pattern>
      <rect width="100%" height="100%" fill={`url(#${shadeId})`} />
      <rect width="100%" height="100%" fill={`url(#${dotsId})`} />
    </>
  );
}

/**
 * Comes after the drag strip, which also stops short of this corner, so a press here closes the
 * card and does not start a drag.
 */
function CloseButton({ onClose }: Pick<PaperCardProps, 'onClose'>) {
  return (
    <button
      type="button"
      aria-label="Close the paper"
      className="wb-close absolute top-3 right-3 grid size-7 cursor-pointer place-items-center rounded-full"
      style={{ color: mutedInkColor }}
      onClick={onClose}
    >
      <svg aria-hidden="true" viewBox="0 0 12 12" className="size-3">
        <path d="M2 2 10 10M10 2 2 10" stroke="currentColor" strokeWidth={1.6} strokeLinecap="round" />
      </svg>
    </button>
  );
}
