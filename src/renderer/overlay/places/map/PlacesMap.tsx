/*
 * Lays the places out as regions and shows them twice: as light on one canvas and as a button
 * label for each region. Canvas and labels share the hovered and selected ids, so pointing at
 * either affects both. The hovered id lives here, while the selection belongs to the parent.
 * Without regions, a note takes the place of the hint to click.
 */
import { minuteMs } from '@common/durations';
import type { Size } from '@common/geometry/rect';
import type { PlacesState } from '@common/places/placesState';
import { useNow } from '@renderer/shared/hooks/useNow';
import { useReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import { useMemo, useState } from 'react';
import { shareLabelRoom } from './labelRoom';
import { MindCanvas } from './MindCanvas';
import { PlaceLabel } from './PlaceLabel';
import { layoutRegions } from './regions';

interface PlacesMapProps extends Size {
  places: PlacesState;
  selectedId: string | null;
  isActive: boolean;
  onSelect(placeId: string | null): void;
}

export function PlacesMap({ places, width, height, selectedId, isActive, onSelect }: PlacesMapProps) {
  const [hoveredId, setHoveredId] = useState<string | null>(null);
  // The hook stands first because `||` stops early: behind `!isActive` it would be skipped in some
  // renders, which breaks React's rule that hooks run in the same order each time.
  const isStill = useReducedMotion() || !isActive;
  const now = useNow(minuteMs, isActive);
  // Hovering renders this component again but leaves list and size alone, so the regions keep
  // their identity and are not laid out anew.
  const regions = useMemo(
    () => layoutRegions(places.list?.items ?? [], { width, height }),
    [places.list, width, height],
  );
  // The order is a ranking: the hovered label claims its space before the selected one. The same
  // `now` goes to the labels, so the status text that is measured is the one shown.
  const rooms = shareLabelRoom(regions, [hoveredId, selectedId], now);
  const pointing = { selectedId, onHover: setHoveredId, onSelect };

  return (
    <div className="relative shrink-0" style={{ width, height }}>
      <MindCanvas
        {...pointing}
        width={width}
        height={height}
        regions={regions}
        hoveredId={hoveredId}
        isStill={isStill}
      />
      {regions.map((region) => (
        <PlaceLabel key={region.place.id} {...pointing} region={region} room={rooms.get(region.place.id)} now={now} />
      ))}
      {regions.length === 0 && <EmptyMapNote {...places} />}
      {regions.length > 0 && !selectedId && (
        <p className="pointer-events-none absolute inset-x-0 bottom-4 text-center text-[12px] text-pavu-text-tertiary">
          Click a place to open it
        </p>
      )}
    </div>
  );
}

/**
 * An error shows only while there is no list at all. Once a list exists, even an empty one, the
 * note stays with its first line.
 */
function EmptyMapNote({ list, error }: PlacesState) {
  return (
    <div role="status" className="pointer-events-none absolute inset-x-12 bottom-16 text-center">
      <p className="text-[15px] text-pavu-text-secondary">
        {list?.seeding ? 'Gathering what we’ve done so far into places…' : 'Say anything. Places appear as we work.'}
      </p>
      {!list && error && <p className="mt-2 text-[12px] text-pavu-warning">{error}</p>}
    </div>
  );
}
