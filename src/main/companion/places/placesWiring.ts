import type { CompanionParts } from '../companionParts';

export function wirePlaces({
  store,
  placesManager,
  settingsBox,
}: CompanionParts<'store' | 'placesManager' | 'settingsBox'>): void {
  store.updateState({ places: placesManager.currentState });
  placesManager.on('change', (places) => store.updateState({ places }));
  settingsBox.on('opened', () => void placesManager.refresh());
}
