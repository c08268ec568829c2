/*
 * Puts the places in the cloud's state before the one refresh, so that they are what it reads.
 * `stored` is the same array that the cloud state was given.
 */
import { PlacesManager } from '@main/places/placesManager';
import { onTestFinished } from 'vitest';
import { cloudPlaces } from '../../cloud/places/cloudPlaces';
import type { StoredPlace } from '../../cloud/places/storedPlace';
import { signedInCloud } from '../signedInCloud';

/** A manager that has read these places from a stand-in cloud. */
export async function placesUnderTest(...stored: StoredPlace[]) {
  const cloud = await signedInCloud();
  cloud.stateOf(cloudPlaces).places = stored;
  const places = new PlacesManager();
  onTestFinished(() => places.dispose());
  await places.refresh();
  return { cloud, places, stored };
}
