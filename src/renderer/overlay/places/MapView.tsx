import { GearIcon } from '@renderer/shared/icons';
import { PavuWordmark } from '@renderer/shared/PavuMark';
import { CloseBoxButton, IconButton } from '../controlCenter/blocks/IconButton';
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
      <header
        {...dragHandle}
        className="grid grid-cols-[1fr_auto_1fr] items-center pr-5 pl-6"
        style={{ height: headerHeight }}
      >
        <PavuWordmark />
        <div>{tabs}</div>
        <div className="flex justify-end gap-2">
          <IconButton label="Settings" onClick={onOpenSettings}>
            <GearIcon size={14} />
          </IconButton>
          <CloseBoxButton />
        </div>
      </header>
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
