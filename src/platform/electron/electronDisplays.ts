import { roundPoint } from '@common/geometry/point';
import type { Rect, Size } from '@common/geometry/rect';
import { desktopCapturer, screen } from 'electron';
import type { Display, Displays } from '../api/displays';
import { fromNativeImage } from './electronImages';

const hasPhysicalPixels = process.platform === 'win32';

const plain = ({ id, bounds, workArea, scaleFactor }: Display): Display => ({ id, bounds, workArea, scaleFactor });

const screenSources = (thumbnailSize: Size) => desktopCapturer.getSources({ types: ['screen'], thumbnailSize });

export const electronDisplays: Displays = {
  all: () => screen.getAllDisplays().map(plain),
  primary: () => plain(screen.getPrimaryDisplay()),
  nearestPoint: (point) => plain(screen.getDisplayNearestPoint(roundPoint(point))),
  matching: (rect) => plain(screen.getDisplayMatching(wholeRect(rect))),
  cursorPoint: () => screen.getCursorScreenPoint(),
  pointToPhysical: (point) => (hasPhysicalPixels ? screen.dipToScreenPoint(roundPoint(point)) : point),
  physicalToPoint: (point) => (hasPhysicalPixels ? screen.screenToDipPoint(point) : point),
  physicalToPointRect: (rect) => (hasPhysicalPixels ? screen.screenToDipRect(null, wholeRect(rect)) : rect),
  capture: async (box) =>
    (await screenSources(box)).map((source) => ({
      displayId: source.display_id ? Number(source.display_id) : null,
      image: fromNativeImage(source.thumbnail),
    })),
  screenSourceIds: async () => (await screenSources({ width: 0, height: 0 })).map(({ id }) => id),
};

/** Electron refuses a rectangle with fractions. */
export function wholeRect({ x, y, width, height }: Rect): Rect {
  return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) };
}
