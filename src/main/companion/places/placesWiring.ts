/*
 * Mirrors the places manager's state into the store, at once and on every change, and refreshes it
 * whenever the settings box opens.
 */
import type { CompanionManager } from '../companionManager';

export function wirePlaces({ store, placesManager, settingsBox }: CompanionManager): void {
  store.updateState({ places: placesManager.currentState });
  placesManager.on('change', (places) => store.updateState({ places }));
  settingsBox.on('opened', () => void placesManager.refresh());
}
