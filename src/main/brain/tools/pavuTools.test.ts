/*
 * Tests the tool catalogue and the runner together. The first tests switch features off one by one
 * and inspect the schemas that the model would see. The others send calls through runPavuTool with
 * a fake toolkit, to see which are refused, with what text, and what reaches the toolkit.
 */
import { isRecord } from '@common/json';
import { fakeToolkit } from '@dev/testing/fakes/fakeToolkit';
import { expect, it } from 'vitest';
import { buildBrainToolSchemas, isActingTool } from './pavuTools';
import { runPavuTool } from './runPavuTool';

/**
 * Only the two required switches are given; the optional ones count as off when tools are offered.
 */
const allOff = { isComputerUseEnabled: false, areSparksEnabled: false };
const allOn = {
  isComputerUseEnabled: true,
  areSparksEnabled: true,
  areMeetingsAvailable: true,
  isWhisperAvailable: true,
  hasDesk: true,
};
/**
 * The full list, against which each test row measures what one switch takes away.
 */
const allTools = buildBrainToolSchemas(allOn, []);

it.each([
  ['isComputerUseEnabled', 'click type_text press_keys scroll open_app open_url close_page'],
  [
    'areSparksEnabled',
    'start_background_agent start_daily_brief reply_to_spark steer_spark stop_spark open_spark_result spark_details',
  ],
  ['areMeetingsAvailable', 'start_meeting_notes stop_meeting_notes get_tasks add_task update_task search_meetings'],
  ['isWhisperAvailable', 'start_whisper stop_whisper'],
  ['hasDesk', 'give_to_desk'],
])('%s switches exactly its own tools', (feature, names) => {
  const offered = buildBrainToolSchemas({ ...allOn, [feature]: false }, []);
  // `includes` compares by identity. That works because the catalogue builds each schema object
  // once and hands out the same one on every call.
  const withheld = allTools.filter((tool) => !offered.includes(tool)).map(({ name }) => name);
  expect(withheld.join(' ')).toBe(names);
  // wait is absent from the list of computer tools above: it is not marked as acting, so it stays
  // on offer.
  expect(withheld.some(isActingTool)).toBe(feature === 'isComputerUseEnabled');
});

it('describes every field to the brain, and shows it no length limits', () => {
  for (const { name, input_schema } of allTools) {
    const fields = isRecord(input_schema.properties) ? input_schema.properties : {};
    for (const [field, schema] of Object.entries(fields))
      expect(schema, `${name}.${field}`).toHaveProperty('description');
  }
  // Searching the serialized text finds these keywords at any depth, including inside array items.
  expect(JSON.stringify(allTools)).not.toMatch(/\$schema|(min|max)(Length|Items)|additionalProperties|oneOf/);
});

// The name constructor exists on every plain object, so it shows that the lookup does not reach
// inherited properties. An undefined input is read as {}, which makes zoom report its four missing
// fields, while a bare string fails as a whole and is reported under input.
it.each<[string, unknown, RegExp]>([
  ['load_tools', {}, /^There is no tool called load_tools\.$/],
  ['constructor', {}, /^There is no tool called/],
  ['click', { ref: '#1' }, /^Acting on the computer is turned off/],
  ['reply_to_spark', { text: 'yes' }, /^Sparks are turned off/],
  ['point_at', { screen: 17 }, /^Invalid arguments for point_at: screen: /],
  ['zoom', undefined, /: x: .*; y: .*; width: .*; height: /],
  ['wait', 'soon', /: input: /],
  ['remember', { statement: 'lives in Oslo', true_since: 'next tuesday' }, /true_since: must be an ISO date like/],
])('refuses %s with %j', async (name, input, text) => {
  const toolkit = fakeToolkit();
  expect(await runPavuTool({ toolkit }, name, input, allOff)).toEqual({
    text: expect.stringMatching(text),
    isError: true,
  });
  // A refusal comes before the toolkit is touched.
  expect(toolkit.runTool).not.toHaveBeenCalled();
});

it('hands the toolkit only known fields, and turns its failure into a result', async () => {
  const toolkit = fakeToolkit();
  toolkit.runTool.mockRejectedValue(new Error('The list is away.'));
  // mood is not in the schema and gets dropped; the null due_date is kept, so it stays distinct
  // from a field left out.
  const result = await runPavuTool({ toolkit }, 'update_task', { task_id: 't', due_date: null, mood: 'glad' }, allOff);
  expect(toolkit.runTool).toHaveBeenCalledWith({ type: 'update_task', input: { task_id: 't', due_date: null } });
  expect(result).toEqual({ text: 'The list is away.', isError: true });
});
