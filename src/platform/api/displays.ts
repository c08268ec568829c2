import type { Point } from '@common/geometry/point';
import type { Rect, Size } from '@common/geometry/rect';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';

export interface Display {
  id: number;
  bounds: GlobalRect;
  workArea: GlobalRect;
  scaleFactor: number;
}

/** A picture in memory, measured in pixels and never empty. */
export interface DesktopImage extends Readonly<Size> {
  resize(size: Size, quality: 'good' | 'best'): DesktopImage;
  crop(rect: Rect): DesktopImage;
  /** Equal pictures give equal bytes. The quality runs from 0 to 100. */
  toJPEG(quality: number): Buffer;
  toPNG(): Buffer;
  /** Four bytes a pixel, in the order blue, green, red, alpha; rows from the top. */
  toBitmap(): Buffer;
}

/** Reads PNG and JPEG; null stands for whatever is missing, empty or no picture. */
export interface Images {
  fromBuffer(bytes: Uint8Array): DesktopImage | null;
  fromFile(path: string): DesktopImage | null;
}

export interface ScreenPicture {
  /** Null when the system does not say which display it shows. */
  displayId: number | null;
  image: DesktopImage | null;
}

export interface Displays {
  all(): Display[];
  primary(): Display;
  nearestPoint(point: GlobalPoint): Display;
  /** The display that the rectangle overlaps most. */
  matching(rect: GlobalRect): Display;
  cursorPoint(): GlobalPoint;
  /** Only Windows tells physical pixels from points; elsewhere these three change nothing. */
  pointToPhysical(point: GlobalPoint): Point;
  physicalToPoint(point: Point): GlobalPoint;
  physicalToPointRect(rect: Rect): GlobalRect;
  /** One picture for each screen, scaled to fit `box`. Windows with content protection are left out. */
  capture(box: Size): Promise<ScreenPicture[]>;
  screenSourceIds(): Promise<string[]>;
}

export interface InspectedElement {
  /** Named as in UI Automation: Button, Edit, Hyperlink, CheckBox, ListItem, Text and so on. */
  role: string;
  label: string;
  frame: GlobalRect;
  /** A field's text; null for other elements and for password fields. */
  value: string | null;
  isEditable: boolean;
  isSecure: boolean;
}

/** What is on a desktop that can say so itself, with no script. Pavu's own windows never appear in the answers. */
export interface ScreenInspector {
  frontWindow(): Promise<{ appName: string; title: string; bounds: GlobalRect } | null>;
  focusedElement(): Promise<InspectedElement | null>;
  elementAt(point: GlobalPoint): Promise<InspectedElement | null>;
  controls(displayBounds: GlobalRect): Promise<InspectedElement[]>;
  textLines(displayBounds: GlobalRect): Promise<{ text: string; frame: GlobalRect }[]>;
}
