/*
 * Answers questions about displays and their contents by asking the stage's display pages. Each
 * page works in coordinates that start at its own display's corner, so points are converted on the
 * way in and frames on the way out.
 */
import type { Rect } from '@common/geometry/rect';
import { type DisplayRect, displayRectToGlobal, globalToDisplay } from '@common/geometry/spaces';
import type { Displays, ScreenInspector } from '../api/displays';
import { bitmapImages } from '../node/bitmapImage';
import type { DisplayPage } from './displayPage';
import type { Stage } from './stage';

export function browserDisplays(stage: Stage): Displays {
  return {
    ...stage.layout,
    // The stage's pointer may lie between whole points; callers get integers.
    cursorPoint: () => ({ x: Math.round(stage.pointer.x), y: Math.round(stage.pointer.y) }),
    capture: (box) =>
      Promise.all(
        stage.displayPages.map(async (displayPage) => {
          const { id, bounds, scaleFactor } = displayPage.display;
          // The smaller ratio fits the picture into the box with its proportions kept: a 1920 by
          // 1080 display in a 1280 by 1280 box gives min(0.67, 1.19), so about 0.67. Capping at
          // `scaleFactor` avoids enlarging past the display's own pixels.
          const scale = Math.min(box.width / bounds.width, box.height / bounds.height, scaleFactor);
          const png = await displayPage.screenshot({ scale, withProtectedWindows: false });
          return { displayId: id, image: bitmapImages.fromBuffer(png) };
        }),
      ),
    screenSourceIds: async () => stage.layout.all().map(({ id }) => `screen:${id}`),
  };
}

/**
 * Picks out the four fields, so nothing else on the rectangle is passed along.
 */
const toGlobal = ({ display }: DisplayPage, { x, y, width, height }: Rect) =>
  displayRectToGlobal({ x, y, width, height } satisfies DisplayRect, display.bounds);

function placed<Item extends { frame: Rect }>(displayPage: DisplayPage, item: Item): Item {
  return { ...item, frame: toGlobal(displayPage, item.frame) };
}

/** Answers from the sample app's own elements. */
export function browserInspector(stage: Stage): ScreenInspector {
  return {
    async frontWindow() {
      const displayPage = stage.keyboardDisplay;
      const window = await displayPage.ask('frontWindow');
      // The display page is held in a variable so that the bounds are converted with the page that
      // answered, even if the keyboard moves during the await.
      return { ...window, bounds: toGlobal(displayPage, window.bounds) };
    },
    async focusedElement() {
      const displayPage = stage.keyboardDisplay;
      const element = await displayPage.ask('focusedElement');
      // Null, for no focused element, passes through unconverted.
      return element && placed(displayPage, element);
    },
    async elementAt(point) {
      const displayPage = stage.pageOf(stage.layout.nearestPoint(point));
      const element = await displayPage.ask('elementAt', globalToDisplay(point, displayPage.display.bounds));
      return element && placed(displayPage, element);
    },
    async controls(displayBounds) {
      const displayPage = stage.pageOf(stage.layout.matching(displayBounds));
      return (await displayPage.ask('controls')).map((control) => placed(displayPage, control));
    },
    async textLines(displayBounds) {
      const displayPage = stage.pageOf(stage.layout.matching(displayBounds));
      return (await displayPage.ask('textLines')).map((line) => placed(displayPage, line));
    },
  };
}
