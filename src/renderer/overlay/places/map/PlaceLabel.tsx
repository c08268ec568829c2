/*
 * Draws one region's label as a real button, centred just below the region's circle. The parent
 * decides through `room` how much text shows. Hovering and keyboard focus both report the place's
 * id through `onHover`, and the parent gives the hovered place first claim on room, so a label
 * that was hidden can appear once it is tabbed to. Clicking selects the place, or clears the
 * selection if it was already selected.
 */
import { isPlaceWarm } from '@common/places/placeStatus';
import clsx from 'clsx';
import { type LabelRoom, labelGap, labelStatusOf, maximumLabelWidth } from './labelRoom';
import type { Region } from './regions';

interface PlaceLabelProps {
  region: Region;
  /**
   * Only 'none' hides the label. Any value but 'whole', undefined included, leaves the name
   * visible and keeps the status for screen readers.
   */
  room: LabelRoom | undefined;
  selectedId: string | null;
  now: number;
  onHover(placeId: string | null): void;
  onSelect(placeId: string | null): void;
}

/** A region's name and status, and the keyboard's way to it. */
export function PlaceLabel({ region, room, selectedId, now, onHover, onSelect }: PlaceLabelProps) {
  const { place, x, y, r } = region;
  const isSelected = place.id === selectedId;
  const restingOpacity = place.isDark ? 0.85 : 1;
  // The 0.5 for places beside the selected one replaces the resting 0.85 instead of multiplying
  // it, so dark and lit labels fade alike.
  const opacity = selectedId && !isSelected ? 0.5 : restingOpacity;

  return (
    <button
      type="button"
      aria-pressed={isSelected}
      style={{ left: x, top: y + r + labelGap, maxWidth: maximumLabelWidth, opacity: room === 'none' ? 0 : opacity }}
      className={clsx(
        'absolute w-max -translate-x-1/2 rounded-md text-shadow-[0_0_2px,0_0_5px,0_0_9px] text-shadow-pavu-void transition-opacity duration-200',
        room === 'none' && 'pointer-events-none',
      )}
      onMouseEnter={() => onHover(place.id)}
      onMouseLeave={() => onHover(null)}
      onFocus={() => onHover(place.id)}
      onBlur={() => onHover(null)}
      onClick={() => onSelect(isSelected ? null : place.id)}
    >
      <span
        className={clsx('block truncate font-semibold text-[13px] leading-[17px]', place.isDark && 'text-[#a5a2c0]')}
      >
        {place.name}
      </span>
      <span
        className={clsx(
          room === 'whole'
            ? 'block truncate font-medium text-[9px] uppercase leading-[14px] tracking-[0.1em]'
            : 'sr-only',
          isPlaceWarm(place) && !place.isDark ? 'text-pavu-ember' : 'text-pavu-text-secondary',
        )}
      >
        {labelStatusOf(place, now)}
      </span>
    </button>
  );
}
