/*
 * Implements the screen probes for Windows by running PowerShell scripts and checking their JSON
 * against schemas. Each probe joins the helper scripts it needs with its own, under its own time
 * limit. The scripts work in physical pixels while the rest of the app works in points, so the hit
 * test converts on the way in, and control frames are converted on the way out. Failures of a
 * script or a schema reject and are left to the caller.
 */
import { roundPoint } from '@common/geometry/point';
import { type Rect, roundRect } from '@common/geometry/rect';
import type { GlobalPoint } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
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
  type ScreenProbes,
} from '../probes/probeRecords';
import { namesRealFocus, roleWords } from './automationRoles';
import { runPowerShellJSON } from './powerShell';
import appName from './scripts/appName.ps1?raw';
import automation from './scripts/automation.ps1?raw';
import controlsScript from './scripts/controls.ps1?raw';
import focusScript from './scripts/focusedElement.ps1?raw';
import frontAppScript from './scripts/frontApp.ps1?raw';
import hitTestScript from './scripts/hitTest.ps1?raw';
import recognizerScript from './scripts/recognizeText.ps1?raw';
import user32 from './scripts/user32.ps1?raw';

export const windowsProbes: ScreenProbes = {
  frontAppName: frontmostAppNameWindows,
  // The front window and its title are not probed here; null tells callers that they are unknown.
  frontWindow: async () => null,
  frontWindowTitle: async () => null,
  focusedElement: readFocusedElementOnWindows,
  hitTest: hitTestWindows,
  readControls: readControlsWindows,
  readText: (capture) => withDisplayImageFile(capture, recognizeTextWindows),
};

async function frontmostAppNameWindows() {
  const name = await runPowerShellJSON([user32, appName, frontAppScript], { timeoutMs: frontAppTimeoutMs });
  // An empty name counts as no app, just like null.
  return z.string().nullable().parse(name) || null;
}

async function readFocusedElementOnWindows() {
  const options = { timeoutMs: focusTimeoutMs, parameters: { maximumValueLength } };
  const output = await runPowerShellJSON([automation, appName, focusScript], options);
  const element = focusedElementSchema.nullable().parse(output);
  // An element that is a mere container, such as a Pane that is not editable, is reported as no
  // focus.
  return element && namesRealFocus(element) ? element : null;
}

async function hitTestWindows(point: GlobalPoint, shouldPress: boolean) {
  // Rounded before and after the conversion, so the script gets whole pixels: at 150% scaling,
  // (120.3, 29.8) becomes (120, 30) and then (180, 45).
  const pixel = roundPoint(desktop().displays.pointToPhysical(roundPoint(point)));
  const options = { timeoutMs: hitTimeoutMs, parameters: { ...pixel, shouldPress } };
  const output = await runPowerShellJSON([user32, automation, appName, hitTestScript], options);
  const hit = elementHitSchema.nullable().parse(output);
  // Only the control's frame is converted; the frame of the hit itself stays in physical pixels.
  return hit && { ...hit, control: hit.control && inPoints(hit.control) };
}

async function readControlsWindows() {
  // The script gets the role table as a parameter, so the words are kept in one place.
  const options = { timeoutMs: controlsTimeoutMs, parameters: { roleWords } };
  return controlsSchema.parse(await runPowerShellJSON([user32, automation, controlsScript], options)).map(inPoints);
}

/**
 * Expects a frame in physical pixels, so it must run once per control: a second pass would shrink
 * the frame again on a scaled display.
 */
function inPoints<Control extends { frame: Rect }>(control: Control): Control {
  return { ...control, frame: desktop().displays.physicalToPointRect(roundRect(control.frame)) };
}

async function recognizeTextWindows(imagePath: string) {
  const output = await runPowerShellJSON([recognizerScript], { timeoutMs: readTimeoutMs, parameters: { imagePath } });
  return recognizedTextSchema.nullable().parse(output);
}
