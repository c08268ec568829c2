/*
 * Builds the cloud's paths; things and loops are addressed by their own ids, without the place
 * that holds them.
 */
import { pathSegment } from '@main/shell/pathSegment';

export const placesPath = '/me/places';

export function placePath(placeId: string): string {
  return `${placesPath}/${pathSegment(placeId)}`;
}

export function thingPath(thingId: string): string {
  return `${placesPath}/things/${pathSegment(thingId)}`;
}

export function loopPath(loopId: string): string {
  return `${placesPath}/loops/${pathSegment(loopId)}`;
}
