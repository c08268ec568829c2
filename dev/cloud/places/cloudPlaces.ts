/*
 * Sets up each user's places: the demo opens with samples, any other way with an empty list.
 */
import type { UserState } from '../frame/cloudStore';
import { samplePlaces } from './samplePlaces';
import type { StoredPlace } from './storedPlace';

export const cloudPlaces: UserState<{ places: StoredPlace[]; isSeeding: boolean }> = {
  name: 'places',
  initial: (way) => ({ places: way === 'demo' ? samplePlaces() : [], isSeeding: false }),
  isKeptOnDisk: true,
};
