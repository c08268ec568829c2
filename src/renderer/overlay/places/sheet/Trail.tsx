/*
 * Shows a place's trail entries under a heading that unfolds them, folded at first. Before the
 * entries are there, the heading stands without a count and unfolds to an empty list; an empty
 * array is truthy, so it reads "Trail · 0 recent".
 */
import type { PlaceTrailEntry } from '@common/places/place';
import { ageLabel } from '@common/places/placeStatus';
import { glideIntoView } from '@renderer/shared/dom/scrolling';
import { ChevronIcon } from '@renderer/shared/icons';
import { useState } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';

/** `entries` is absent until the place has been read. */
export function Trail({ entries }: { entries: PlaceTrailEntry[] | undefined }) {
  const [isOpen, setIsOpen] = useState(false);
  // The list is mounted on unfolding and not merely hidden, so its ref `glideIntoView` is handed
  // the element at that moment, each time it is unfolded.
  return (
    <section>
      <PaneSectionLabel>
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
          className="flex items-center gap-1.5 rounded-sm uppercase transition-colors hover:text-pavu-text-primary"
        >
          Trail{entries && ` · ${entries.length} recent`}
          <ChevronIcon isOpen={isOpen} size={10} />
        </button>
      </PaneSectionLabel>
      {isOpen && (
        <ol ref={glideIntoView} className="mt-1.5 scroll-my-4 select-text space-y-1 text-[12px]">
          {entries?.map(({ id, at, text }) => (
            <li key={id} className="flex gap-2.5">
              <span className="w-22 shrink-0 text-pavu-text-tertiary tabular-nums">{ageLabel(at)}</span>
              <span className="whitespace-pre-line text-pavu-text-secondary">{text}</span>
            </li>
          ))}
        </ol>
      )}
    </section>
  );
}
