/*
 * Declares the tools with which the model looks at the screen, shows things on it and operates the
 * computer. Each joins a name, a description for the model and a zod schema for its input. The
 * isActing flag, and not the list that a tool stands in, ties it to the computer-use switch: with
 * that off, buildBrainToolSchemas withholds the tool and runPavuTool refuses a call to it.
 * Positions are in screenshot pixels throughout, not in units of the display. pavuTools.ts spreads
 * both lists into its catalogue, so their order here is the order in which the model sees them.
 */
import { z } from 'zod';
import { noInputSchema, screenNumberSchema, screenRefSchema, sendsToSchema, textSchema } from './sharedFields';
import { defineTool } from './toolDefinition';

/**
 * Required as it stands: scroll uses it so, while pointFields makes it optional. The description
 * carries the unit, which a plain number would not tell the model.
 */
const xSchema = z.number().describe('Screenshot pixels from the left edge.');
/**
 * Counts from the top, so a larger y lies further down.
 */
const ySchema = z.number().describe('Screenshot pixels from the top edge.');

/**
 * Spread into point_at and click, which accept either way of naming a spot: { ref: '#7' }, or { x:
 * 640, y: 300 }. That is why x and y are optional here. The schema does not tie the two together,
 * so an x without a y passes it; the descriptions tell the model what to give.
 */
const pointFields = {
  ref: screenRefSchema,
  x: xSchema.optional(),
  y: ySchema.optional(),
  screen: screenNumberSchema,
};

/**
 * None of these is marked as acting, so they stay on offer when computer use is off, and the model
 * can still explain and point. For draw, the schema checks the program only as text; its form is
 * taught by the drawing prompt and its examples. zoom requires all four numbers: x and y may be 0,
 * the very edge, but a width or height of 0 is refused because it would leave no region. There is
 * no upper bound, as the size of the screenshot is not known here.
 */
export const showingTools = [
  defineTool({
    name: 'point_at',
    description:
      'Fly your orb to one thing on screen, to answer a question about where it is. Give a screen-map ref, or x and y in screenshot pixels. Always fill in label and target: the orb zooms in on the target to land exactly on it.',
    inputSchema: z.object({
      ...pointFields,
      label: z.string().max(40).optional().describe('One to three words that the orb shows when it lands.'),
      target: z
        .string()
        .max(80)
        .optional()
        .describe('The thing as it looks on screen, in a short phrase, such as "grey gear icon in the toolbar".'),
    }),
  }),
  defineTool({
    name: 'draw',
    description:
      'Explain by drawing while you talk: marks on the screen, a paper card, a 3D model, or a mix. Write a short program against the drawing API in your instructions. Its say() lines are everything you say, and the code after each line draws while that line is heard. One call for the whole explanation.',
    inputSchema: z.object({
      program: textSchema(1, 40_000).describe(
        "JavaScript for the drawing API, with each say('...') on a line of its own at the top level.",
      ),
    }),
  }),
  defineTool({
    name: 'clear_drawings',
    description:
      'Erase everything you have drawn: marks, cards and models. For "clear that", "close the board" or "get rid of it". To replace them with a new drawing, begin its program with startOver() instead.',
    inputSchema: noInputSchema,
  }),
  defineTool({
    name: 'look_at_screen',
    description:
      'Take a fresh screenshot of the screen the cursor is on, or of the screen you name. Use it after acting, to see what happened before you take the next step.',
    inputSchema: z.object({ screen: screenNumberSchema }),
  }),
  defineTool({
    name: 'zoom',
    description:
      'See one region at full resolution, to read small text, digits, symbols or icons that the screenshot blurs. The region is in screenshot pixels, and one a few hundred pixels across reads best. Zoom instead of guessing or asking the user.',
    inputSchema: z.object({
      x: z.number().min(0).describe('Left edge of the region, in screenshot pixels.'),
      y: z.number().min(0).describe('Top edge of the region, in screenshot pixels.'),
      width: z.number().positive().describe('Width of the region, in screenshot pixels.'),
      height: z.number().positive().describe('Height of the region, in screenshot pixels.'),
      screen: screenNumberSchema,
    }),
  }),
];

/**
 * All but wait are marked as acting; wait touches nothing, so it remains when computer use is off.
 * The defaults in the descriptions, such as the left button or 5 wheel steps, are not filled in by
 * the schemas: a field left out arrives as undefined, and whoever runs the call has to apply them.
 * Numbers out of range are refused, not trimmed, so a wait of 6 seconds comes back as an error.
 * press_keys takes one chord of one to five keys, so copying an address takes two calls: cmd+l,
 * then cmd+c.
 */
export const computerTools = [
  defineTool({
    name: 'click',
    description:
      'Click a screen-map item by its ref, or a point in screenshot pixels. Only when the user asked you to do something, never to answer a question.',
    isActing: true,
    inputSchema: z.object({
      ...pointFields,
      button: z.enum(['left', 'right']).optional().describe('The mouse button. Left by default.'),
      double_click: z.boolean().optional().describe('Click twice, as to open a file or select a word.'),
      target_description: z
        .string()
        .max(60)
        .optional()
        .describe('What you are clicking, in a few words, such as "the Save button".'),
      sends_to: sendsToSchema,
    }),
  }),
  defineTool({
    name: 'type_text',
    description: 'Type text into whatever has keyboard focus. Click the field first, so that the cursor is in it.',
    isActing: true,
    inputSchema: z.object({ text: z.string().max(4000).describe('The text, exactly as it should appear.') }),
  }),
  defineTool({
    name: 'press_keys',
    description:
      'Press one key or a chord, given as key names: ["cmd", "t"], ["enter"], ["cmd", "shift", "4"]. After cmd+c the result tells you what the clipboard holds. To copy the address of a page, press cmd+l and then cmd+c.',
    isActing: true,
    inputSchema: z.object({
      keys: z
        .array(z.string().max(20))
        .min(1)
        .max(5)
        .describe(
          'The keys to hold down together, modifiers first: cmd, ctrl, alt, shift, win, a letter, a digit, f1 to f24, enter, escape, tab, space, backspace, delete, up, down, left, right, pageup or pagedown. One call is one chord, never a sequence.',
        ),
      sends_to: sendsToSchema,
    }),
  }),
  defineTool({
    name: 'scroll',
    description: 'Scroll whatever lies under a point on screen.',
    isActing: true,
    inputSchema: z.object({
      x: xSchema,
      y: ySchema,
      screen: screenNumberSchema,
      direction: z.enum(['up', 'down', 'left', 'right']).describe('Where to go: "down" shows what is further down.'),
      amount: z.number().min(1).max(30).optional().describe('How far, in steps of the mouse wheel. 5 by default.'),
    }),
  }),
  defineTool({
    name: 'open_app',
    description: 'Open an app by its name, or bring it to the front when it is already running.',
    isActing: true,
    inputSchema: z.object({ name: textSchema(1, 80).describe('The name of the app, such as "Calendar".') }),
  }),
  defineTool({
    name: 'open_url',
    description:
      'Open an http or https address in the default browser. It replaces the page in the tab you opened earlier, so whatever was playing there stops, unless you ask for a new tab. To search a site, open its search address rather than typing into its search box. A title you heard in another script goes into the search as you heard it; never swap it for a guess.',
    isActing: true,
    inputSchema: z.object({
      url: z.url().max(2000).describe('The full address, beginning with https:// or http://.'),
      new_tab: z.boolean().optional().describe('Keep the page you opened earlier as well.'),
    }),
  }),
  defineTool({
    name: 'close_page',
    description:
      'Close the browser tab that you opened earlier, for "stop", "turn it off" or "close that". It never closes the user\'s own tabs.',
    isActing: true,
    inputSchema: noInputSchema,
  }),
  defineTool({
    name: 'wait',
    description: 'Wait up to 5 seconds for something to load, before you look again.',
    inputSchema: z.object({ seconds: z.number().min(0).max(5).describe('How long to wait.') }),
  }),
];
