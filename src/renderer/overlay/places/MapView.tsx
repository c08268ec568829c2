import { FullWidthHeader } from '../controlCenter/frame/FullWidthHeader';
import type { MapViewProps } from '../controlCenter/viewProps';
import { settingsBoxDesignSize } from '../settingsBox/boxMetrics';
import { PlacesMap } from './map/PlacesMap';
import { PlaceSheet } from './sheet/PlaceSheet';

const headerHeight = 60;
const sheetWidth = 380;

/** The user's places as regions of light, and beside them the one that is open. */
export function MapView(props: MapViewProps) {
  const { companionState, tabs, dragHandle, isActive, selectedPlaceId, onSelectPlace, onOpenSettings } = props;
  const { places, desk } = companionState;
  const selected = places.list?.items.find(({ id }) => id === selectedPlaceId);
  const height = settingsBoxDesignSize.height - headerHeight;

  return (
    <div>
      <FullWidthHeader dragHandle={dragHandle} tabs={tabs} onOpenSettings={onOpenSettings} height={headerHeight} />
      <div className="flex" style={{ height }}>
        <PlacesMap
          places={places}
          width={settingsBoxDesignSize.width - (selected ? sheetWidth : 0)}
          height={height}
          selectedId={selected?.id ?? null}
          isActive={isActive}
          onSelect={onSelectPlace}
        />
        {selected && (
          // The key gives each place a sheet of its own, which a late answer about another can't reach.
          <PlaceSheet
            key={selected.id}
            place={selected}
            revision={places.revision}
            deskOverview={desk.overview}
            onClose={() => onSelectPlace(null)}
          />
        )}
      </div>
    </div>
  );
}
