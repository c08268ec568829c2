/*
 * Answers what is on the Mac's screen: the front app and window, the focused element, the controls
 * and the readable text. Apart from the app's name, which comes from lsappinfo, each answer comes
 * from an automation script whose helpers are joined in front of it. What a script prints is
 * checked before it is given out. Nothing is caught here, so a time-out, output that is no JSON or
 * a record of the wrong shape rejects, and the caller has to handle it.
 */
import { mebibyte } from '@common/byteSizes';
import { roundPoint } from '@common/geometry/point';
import type { GlobalRect } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';
import { withDisplayImageFile } from '../probes/displayImageFile';
import {
  controlsTimeoutMs,
  focusTimeoutMs,
  frontAppTimeoutMs,
  hitTimeoutMs,
  maximumValueLength,
  readTimeoutMs,
} from '../probes/probeLimits';
import {
  controlsSchema,
  elementHitSchema,
  focusedElementSchema,
  recognizedTextSchema,
  rectSchema,
  type ScreenProbes,
} from '../probes/probeRecords';
import { secretFieldLabelPattern } from '../probes/secretFields';
import { runAutomationScript } from './osascript';
import accessibility from './scripts/accessibility.js?raw';
import controlsScript from './scripts/controls.js?raw';
import focusScript from './scripts/focusedElement.js?raw';
import frontWindowScript from './scripts/frontWindow.js?raw';
import hitTestScript from './scripts/hitTest.js?raw';
import recognizerScript from './scripts/recognizeText.js?raw';
import systemSettingsScript from './scripts/systemSettingsWindow.js?raw';
import windowList from './scripts/windowList.js?raw';
import windowTitleScript from './scripts/windowTitle.js?raw';

const windowTimeoutMs = 1500;
/**
 * Takes the name under either key: "LSDisplayName"="Visual Studio Code" gives Visual Studio Code,
 * while "pid"="7" does not match and leads to null.
 */
const appNamePair = /"(?:LSDisplayName|name)"\s*=\s*"([^"]+)"/;
/**
 * Parameters travel as JSON, which cannot carry a regular expression. Only the source crosses,
 * without its flags, and the script side builds the expression again, ignoring case.
 */
const secretLabelPattern = secretFieldLabelPattern.source;

export const macProbes: ScreenProbes = {
  async frontAppName() {
    // The first call gives the front app's serial number and the second looks up its name. The
    // trim matters because the number goes back as an argument, where a line break would be part
    // of it.
    const serialNumber = (await lsappinfo('front')).trim();
    if (!serialNumber) return null;
    return appNamePair.exec(await lsappinfo('info', '-only', 'name', serialNumber))?.[1] ?? null;
  },

  frontWindow: () => findWindow(frontWindowScript),

  async frontWindowTitle() {
    const title = await runAutomationScript([accessibility, windowTitleScript], { timeoutMs: windowTimeoutMs });
    // Anything but a string counts as no title and does not reject, unlike the answers that go
    // through a schema.
    return typeof title === 'string' ? title : null;
  },

  async focusedElement() {
    const options = { timeoutMs: focusTimeoutMs, parameters: { maximumValueLength } };
    return focusedElementSchema.nullable().parse(await runAutomationScript([accessibility, focusScript], options));
  },

  async hitTest(point, shouldPress) {
    // Looking and pressing share one script, and shouldPress tells them apart, so a press needs no
    // second run in which the screen could have changed.
    const options = { timeoutMs: hitTimeoutMs, parameters: { ...roundPoint(point), shouldPress, secretLabelPattern } };
    return elementHitSchema.nullable().parse(await runAutomationScript([accessibility, hitTestScript], options));
  },

  async readControls() {
    // The controls of a whole window can print far more than a single record, hence the output
    // limit of its own.
    const options = { timeoutMs: controlsTimeoutMs, maxBuffer: 2 * mebibyte, parameters: { secretLabelPattern } };
    return controlsSchema.parse(await runAutomationScript([accessibility, controlsScript], options));
  },

  // The recognizer script takes the path of an image and not its pixels, so the capture goes
  // through a file.
  readText: (capture) => withDisplayImageFile(capture, recognizeText),
};

export function systemSettingsWindow(): Promise<GlobalRect | null> {
  return findWindow(systemSettingsScript);
}

function lsappinfo(...args: string[]): Promise<string> {
  return desktop().processes.run('lsappinfo', args, { timeoutMs: frontAppTimeoutMs });
}

/**
 * Null passes the schema, so a script that finds no window gives null, while a malformed rectangle
 * rejects.
 */
async function findWindow(script: string): Promise<GlobalRect | null> {
  return rectSchema.nullable().parse(await runAutomationScript([windowList, script], { timeoutMs: windowTimeoutMs }));
}

async function recognizeText(imagePath: string) {
  const options = { timeoutMs: readTimeoutMs, maxBuffer: 4 * mebibyte, parameters: { imagePath } };
  return recognizedTextSchema.nullable().parse(await runAutomationScript([recognizerScript], options));
}
