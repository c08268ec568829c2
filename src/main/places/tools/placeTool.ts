import type { Place } from '@common/places/place';
import type { PlaceToolInput, PlaceToolName } from '@main/brain/tools/placeToolSchemas';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { PlacesManager } from '../placesManager';

/** `placeId` is the place that the tool ended on. */
export type PlaceToolResult = ToolResult & { placeId?: string };

/** The place that a call names, found or just started. */
export interface PlaceAtHand {
  places: PlacesManager;
  place: Pick<Place, 'id' | 'name' | 'isDark'>;
  /** "Started Garden. " when this call started the place, else empty. */
  startedPrefix: string;
}

export type PlaceTool<Name extends PlaceToolName> = (
  atHand: PlaceAtHand,
  input: PlaceToolInput<Name>,
) => Promise<PlaceToolResult>;

export function unknownPlace({ places, hasEveryPlace }: PlacesManager, reference: string): PlaceToolResult {
  const names = places.map(({ name }) => name).join(', ');
  const problem = hasEveryPlace
    ? `There's no place "${reference}". Places: ${names || 'none yet'}.`
    : `"${reference}" may be a place that can't be read right now. Readable places: ${names || 'none'}.`;
  return toolError(
    `${problem} Use the one this is about, or pass new_place: true to start a fitting one. Nothing was saved.`,
  );
}
