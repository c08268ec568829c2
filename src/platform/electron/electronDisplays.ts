/*
 * Answers questions about displays, converts between points and physical pixels, and captures the
 * screens. Inputs pass through the whole-number helpers where they may carry fractions, and
 * captured thumbnails leave as wrapped images.
 */
import type { Size } from '@common/geometry/rect';
import { desktopCapturer, screen } from 'electron';
import type { Display, Displays } from '../api/displays';
import { fromNativeImage } from './electronImages';
import { wholePoint, wholeRect, wholeSize } from './wholeNumbers';

/**
 * Elsewhere the three conversions return their argument untouched, fractions included.
 */
const hasPhysicalPixels = process.platform === 'win32';

/**
 * Electron's display has many more fields; only these four are let through.
 */
const plain = ({ id, bounds, workArea, scaleFactor }: Display): Display => ({ id, bounds, workArea, scaleFactor });

const screenSources = (thumbnailSize: Size) => desktopCapturer.getSources({ types: ['screen'], thumbnailSize });

export const electronDisplays: Displays = {
  all: () => screen.getAllDisplays().map(plain),
  primary: () => plain(screen.getPrimaryDisplay()),
  nearestPoint: (point) => plain(screen.getDisplayNearestPoint(wholePoint(point))),
  matching: (rect) => plain(screen.getDisplayMatching(wholeRect(rect))),
  cursorPoint: () => screen.getCursorScreenPoint(),
  pointToPhysical: (point) => (hasPhysicalPixels ? screen.dipToScreenPoint(wholePoint(point)) : point),
  physicalToPoint: (point) => (hasPhysicalPixels ? screen.screenToDipPoint(point) : point),
  physicalToPointRect: (rect) => (hasPhysicalPixels ? screen.screenToDipRect(null, wholeRect(rect)) : rect),
  // The box bounds each thumbnail, which keeps its screen's proportions. A display id arrives as
  // text and becomes a number comparable with `Display.id`, or null if the source names none.
  capture: async (box) =>
    (await screenSources(wholeSize(box))).map((source) => ({
      displayId: source.display_id ? Number(source.display_id) : null,
      image: fromNativeImage(source.thumbnail),
    })),
  // A thumbnail size of zero spares Electron the work of capturing contents when only the ids are
  // wanted.
  screenSourceIds: async () => (await screenSources({ width: 0, height: 0 })).map(({ id }) => id),
};
