/*
 * Adapts a desktop's own inspector to the probe interface that the script-based desktops share.
 * Every probe asks the inspector afresh and reshapes its records; nothing is cached. Errors pass
 * through, since `probe` is what turns them into null.
 */
import { globalRectToDisplay } from '@common/geometry/spaces';
import type { ScreenInspector } from '@platform/api/displays';
import { namesRealFocus, roleWords } from '../windows/automationRoles';
import { maximumValueLength } from './probeLimits';
import type { ScreenProbes } from './probeRecords';

/** The probes of a desktop that describes itself, and so needs no scripts. It offers no press but the click. */
export function inspectorProbes(inspector: ScreenInspector): ScreenProbes {
  const frontAppName = async () => (await inspector.frontWindow())?.appName ?? null;
  return {
    frontAppName,

    frontWindow: async () => (await inspector.frontWindow())?.bounds ?? null,

    frontWindowTitle: async () => (await inspector.frontWindow())?.title ?? null,

    async focusedElement() {
      const [appName, element] = await Promise.all([frontAppName(), inspector.focusedElement()]);
      if (!element) return null;
      const { role, isEditable, isSecure, label, value } = element;
      // `appName` may not be null in this record, hence the substitute. A value over 2000
      // characters is dropped whole, not cut, and an empty label becomes null. The text of secure
      // fields is still in here; `readFocusedElement` removes it.
      const focused = {
        appName: appName ?? 'the app in front',
        role,
        isEditable,
        value: value !== null && value.length <= maximumValueLength ? value : null,
        label: label || null,
        isSecure,
      };
      return namesRealFocus(focused) ? focused : null;
    },

    // The request to press is left out of the parameters, and `pressed` stays null, so
    // `pressElementAt` answers false.
    async hitTest(point) {
      const [appName, element] = await Promise.all([frontAppName(), inspector.elementAt(point)]);
      if (!element) return null;
      const hit = { role: element.role, name: element.label };
      // An element whose role is not in the table is still reported as the hit, but with no
      // control to snap to or press.
      const control = element.role in roleWords ? { ...hit, frame: element.frame, canPress: false } : null;
      return { appName, pid: null, hit, control, pressed: null };
    },

    async readControls({ displayBounds }) {
      // Controls without a label or a known role word are left out, as the map could not name
      // them.
      return (await inspector.controls(displayBounds)).flatMap(({ role, label, frame }) => {
        const word = roleWords[role];
        return word && label ? [{ role: word, name: label, frame }] : [];
      });
    },

    // Boxes must be in pixels of the image that was read. There is no image here, so the display's
    // size in points stands for it and the frames are made relative to the display. The text is
    // reported rather than recognized, hence the full confidence.
    async readText({ displayBounds }) {
      const lines = (await inspector.textLines(displayBounds)).map(({ text, frame }) => {
        const { x, y, width, height } = globalRectToDisplay(frame, displayBounds);
        return { text, confidence: 1, x, y, w: width, h: height };
      });
      return { width: displayBounds.width, height: displayBounds.height, lines };
    },
  };
}
