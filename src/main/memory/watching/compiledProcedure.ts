/*
 * Reads a model's answer as a procedure and later formats its steps for saving. Parsing is
 * forgiving about optional details, which are cut, dropped or replaced by defaults, but it throws
 * when the title or the steps are too short to use. Formatting puts a header with the trigger
 * phrases and parameters above the steps and shortens the steps to what room is left.
 */
import { formatShortDate } from '@common/dates';
import { textCutTo, validItems } from '@common/fieldSchemas';
import { outermostBraces } from '@common/json';
import { cutTo } from '@common/text';
import { z } from 'zod';
import { taughtProcedureMarker } from './taughtProcedures';

export const maximumTitleCharacters = 80;
/** With the header line. The compiler's prompt asks for 220 fewer, to leave room for it. */
const maximumStepsCharacters = 1500;
const minimumTitleCharacters = 3;
const minimumStepsCharacters = 5;
const maximumAliases = 4;
const maximumParameters = 8;

const trimmedTo = (maximumLength: number) => textCutTo(maximumLength, z.string().trim());
/**
 * Fails on a text that is empty after trimming. For an app or a default, the catch then turns that
 * into null, so no empty name gets through.
 */
const wordsCutTo = (maximumLength: number) => trimmedTo(maximumLength).refine(Boolean);

const parameter = z.object({
  name: trimmedTo(40),
  meaning: trimmedTo(120).catch(''),
  default: wordsCutTo(80).nullable().catch(null),
});

/**
 * A title or steps of the wrong type become empty here instead of failing, which leaves the
 * verdict on both to the length check in parseCompiledProcedure.
 */
const compiledProcedure = z
  .object({
    title: trimmedTo(maximumTitleCharacters).catch(''),
    app: wordsCutTo(60).nullable().catch(null),
    aliases: validItems(wordsCutTo(60)).transform((aliases) => aliases.slice(0, maximumAliases)),
    parameters: validItems(parameter).transform((parameters) => parameters.slice(0, maximumParameters)),
    steps: z.string().trim().catch(''),
    confirmation: trimmedTo(300).catch(''),
  })
  .transform((compiled) => ({
    ...compiled,
    confirmation: compiled.confirmation || `got it. i'll call that ${compiled.title}.`,
  }));

export type CompiledProcedure = z.infer<typeof compiledProcedure>;

export function parseCompiledProcedure(answer: string): CompiledProcedure {
  // The model may put words around its JSON, so only the part between the outermost braces is
  // parsed.
  const json = outermostBraces(answer);
  if (!json) throw new Error('The compiler answered without a JSON object');
  const compiled = compiledProcedure.parse(JSON.parse(json));
  if (compiled.title.length < minimumTitleCharacters || compiled.steps.length < minimumStepsCharacters) {
    throw new Error('The compiler left out the title or the steps');
  }
  return compiled;
}

/** The steps as they are saved, under the line that marks them as taught and tells when to follow them. */
export function formatProcedureSteps(
  { title, aliases, parameters, steps }: CompiledProcedure,
  taughtAt: number,
): string {
  // The title is itself a trigger phrase, so there is one even without aliases.
  const phrases = [title, ...aliases].map((phrase) => `"${phrase}"`).join(' or ');
  const parameterList = parameters.length > 0 ? ` parameters: ${parameters.map(formatParameter).join('; ')}.` : '';
  const header = `${taughtProcedureMarker} on ${formatShortDate(taughtAt)}: do it right away when they say ${phrases}.${parameterList}\n`;
  // The steps give way, never the header. Under a header of 200 characters there is room for 1300,
  // so steps of 1400 are cut to at most 1299 and an ellipsis is added. The lower bound of zero
  // covers a header that already fills the limit.
  const room = maximumStepsCharacters - header.length;
  return header + (steps.length > room ? `${cutTo(steps, Math.max(0, room - 1)).trimEnd()}…` : steps);
}

function formatParameter({ name, meaning, default: usual }: z.infer<typeof parameter>): string {
  // Gives "{city} = where to fly (default Oslo)", or just "{city}" when neither meaning nor
  // default is known.
  return `{${name}}${meaning && ` = ${meaning}`}${usual ? ` (default ${usual})` : ''}`;
}
