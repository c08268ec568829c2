/*
 * Takes a tool's name and raw arguments, checks them against that tool's schema, finds or starts
 * the place they speak of and hands both to the tool. Bad arguments, an unknown place and a thrown
 * error all come back as results, so callers needn't catch. The place is settled before the tool
 * runs, which is why tools receive a PlaceAtHand and not a name.
 */
import { redactedExcerpt } from '@common/redactSecrets';
import { type PlaceToolInput, type PlaceToolName, placeToolSchemas } from '@main/brain/tools/placeToolSchemas';
import { describeInvalidArguments } from '@main/brain/tools/toolDefinition';
import { toolError } from '@main/brain/tools/toolResult';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import type { z } from 'zod';
import { isSameName } from '../names';
import type { PlacesManager } from '../placesManager';
import { closeLoop, holdLoop } from './loopTools';
import { type PlaceAtHand, type PlaceTool, type PlaceToolResult, unknownPlace } from './placeTool';
import { updateList, writeThing } from './thingTools';
import { changePlace, fileInPlace, showPlace } from './wholePlaceTools';

const loggedResultLength = 200;

/**
 * Typed per name, so that a generic Name yields the very input that its entry in tools accepts.
 */
const schemas: { [Name in PlaceToolName]: z.ZodType<PlaceToolInput<Name>> } = placeToolSchemas;

const tools: { [Name in PlaceToolName]: PlaceTool<Name> } = {
  file_in_place: fileInPlace,
  update_list: updateList,
  write_thing: writeThing,
  hold_loop: holdLoop,
  close_loop: closeLoop,
  show_place: showPlace,
  change_place: changePlace,
};

/** Runs one place tool for the companion or a spark. It never fails; writes made before a failure stay made. */
export async function runPlaceTool<Name extends PlaceToolName>(
  places: PlacesManager,
  name: Name,
  rawInput: unknown,
): Promise<PlaceToolResult> {
  // Missing arguments count as an empty object, so the answer names the fields that are lacking.
  const parsed = schemas[name].safeParse(rawInput ?? {});
  if (!parsed.success) return toolError(describeInvalidArguments(name, parsed.error));

  try {
    const result = await runParsed(places, name, parsed.data);
    console.log(`🗺️ ${name} ${result.isError ? '✗' : '→'} ${redactedExcerpt(result.text, loggedResultLength)}`);
    return result;
  } catch (error) {
    console.warn(`🗺️ ${name} ✗ ${placeErrorText(error)}`);
    return toolError(placeErrorText(error));
  }
}

async function runParsed<Name extends PlaceToolName>(
  places: PlacesManager,
  name: Name,
  input: PlaceToolInput<Name>,
): Promise<PlaceToolResult> {
  const atHand = await reachPlace(places, input);
  return atHand ? tools[name](atHand, input) : unknownPlace(places, input.place);
}

async function reachPlace(
  places: PlacesManager,
  input: { place: string; new_place?: boolean },
): Promise<PlaceAtHand | null> {
  // An empty list may merely not have been fetched yet.
  if (places.places.length === 0) await places.refresh();
  // When a new place is wanted, only a whole name counts: "Car" must not end up in "Career".
  const known = await places.findAfterWrites(input.place, { isWholeName: input.new_place });
  if (known) return { places, place: known, startedPrefix: '' };
  if (!input.new_place) return null;

  const { place, existed } = await places.createPlace(input.place);
  // The cloud may answer with a place it already had. Under the same name that one is simply used;
  // under another, writing would hit the wrong place. The error becomes the tool's result in
  // runPlaceTool.
  if (existed && !isSameName(place.name, input.place)) {
    throw new Error(
      `"${input.place}" is too like the place "${place.name}". Use that one, or another name. Nothing was saved.`,
    );
  }
  // Ends in a space because tools put it right before their own sentence.
  return { places, place, startedPrefix: existed ? '' : `Started ${place.name}. ` };
}
