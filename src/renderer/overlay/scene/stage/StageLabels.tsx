/*
 * Renders a label for each part and, where wanted, a leader line, and lets the parent move them
 * through an imperative handle. React creates and removes the elements, while ref callbacks keep
 * them in two maps by part id. `place` then writes opacity, transform and path data straight to
 * those elements, so a new position costs no render. The rendered props leave these values out, so
 * a later render does not undo them.
 */
import { clsx } from 'clsx';
import { type Ref, useImperativeHandle, useRef } from 'react';
import { handFontFamily } from '../../drawing/paper/style/fonts';
import type { LabelAnchor } from '../frameInfo';
import type { PlacedLabel } from './labelLayout';

export type LabelledPart = Pick<LabelAnchor, 'partId' | 'label' | 'isText'>;

export interface StageLabelsHandle {
  /** Moves the labels without a render; those not among `placed` fade out. */
  place(placed: readonly PlacedLabel[]): void;
}

interface StageLabelsProps {
  ref: Ref<StageLabelsHandle>;
  parts: readonly LabelledPart[];
  isOnPaper: boolean;
  hasLeaders: boolean;
}

/**
 * Percentages of the label's own width. For a label 80 px wide placed at x = 300, `left` covers
 * 220 to 300, `center` 260 to 340 and `right` 300 to 380.
 */
const alignments = { left: '-100%', center: '-50%', right: '0' };

/**
 * Makes a ref callback whose returned cleanup React runs on removal, so the map holds mounted
 * elements only. The callback is new at each render, so React cleans up and registers the element
 * again each time.
 */
function keepIn<Kind>(elements: Map<string, Kind>, partId: string) {
  return (element: Kind) => {
    elements.set(partId, element);
    return () => void elements.delete(partId);
  };
}

export function StageLabels({ ref, parts, isOnPaper, hasLeaders }: StageLabelsProps) {
  const labels = useRef(new Map<string, HTMLElement>()).current;
  const leaders = useRef(new Map<string, SVGPathElement>()).current;

  useImperativeHandle(ref, () => ({
    place(placed) {
      const placesById = new Map(placed.map((place) => [place.partId, place]));
      for (const [partId, { style }] of labels) {
        const place = placesById.get(partId);
        style.opacity = place ? '1' : '0';
        // A label without a place keeps its last transform, and so fades out where it stood.
        if (place) style.transform = `translate(${place.x}px, ${place.y}px) translate(${alignments[place.side]}, -50%)`;
      }
      for (const [partId, path] of leaders) {
        // A placed label may have no leader, and then its line is hidden while the label shows.
        const leader = placesById.get(partId)?.leader;
        path.style.opacity = leader ? '1' : '0';
        if (leader) path.setAttribute('d', `M${leader.from.x} ${leader.from.y}L${leader.to.x} ${leader.to.y}`);
      }
    },
  }));

  return (
    <>
      <svg
        aria-hidden="true"
        className={clsx(
          'pointer-events-none absolute inset-0 size-full overflow-visible',
          isOnPaper ? 'stroke-pavu-pencil' : 'stroke-white/85 drop-shadow-[0_0_2px_rgb(0_0_0/0.6)]',
        )}
        strokeWidth={1.3}
        strokeLinecap="round"
      >
        {parts
          .filter(({ isText }) => hasLeaders && !isText)
          .map(({ partId }) => (
            <path key={partId} ref={keepIn(leaders, partId)} className="opacity-0 transition-opacity duration-200" />
          ))}
      </svg>
      {parts.map(({ partId, label }) => (
        <span
          key={partId}
          ref={keepIn(labels, partId)}
          data-scene-label
          style={{ fontFamily: isOnPaper ? handFontFamily : undefined }}
          className={clsx(
            'pointer-events-none absolute top-0 left-0 whitespace-nowrap opacity-0 transition-opacity duration-220',
            isOnPaper
              ? 'text-[18px] text-[#1f1f23] [-webkit-text-stroke:4px_#fdfdfc] [paint-order:stroke]'
              : 'overlay-glass rounded-full px-2.5 py-[3px] font-medium text-pavu-glass-text text-[12.5px]',
          )}
        >
          {label}
        </span>
      ))}
    </>
  );
}
