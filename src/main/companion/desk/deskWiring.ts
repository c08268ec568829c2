import { pushToPages } from '@main/shell/windows/rendererPage';
import type { CompanionManager } from '../companionManager';
import { taskFinishedAnnouncement, watchHitAnnouncement } from './deskAnnouncements';

export function wireDesk({ store, announcer, deskManager, placesManager }: CompanionManager): void {
  deskManager
    .on('change', (desk) => store.updateState({ desk }))
    .on('taskFinished', (task) => void announcer.announce(taskFinishedAnnouncement(task)))
    // The cloud writes what a check saw into its watch, which an open place sheet is showing.
    .on('watchChecked', () => void placesManager.refresh())
    .on('watchHit', (check) => {
      const place = placesManager.places.find(({ id }) => id === check.placeId);
      void announcer.announce(watchHitAnnouncement(check, place?.name));
    });

  deskManager.live
    .on('state', (state) => pushToPages('overlay', 'onDeskLiveState', state))
    .on('frame', (frame) => pushToPages('overlay', 'onDeskLiveFrame', frame));
}
