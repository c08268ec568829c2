/*
 * Answers the app's process calls as a Mac would: `screencapture` writes a white picture, and any
 * other command is taken as a script run in a fresh VM context. `bridgeOver` builds that context's
 * globals from the scene, with accessibility, text recognition and the mouse each supplied by a
 * function of its own. Posted mouse events move the `pointer` shared with the fake desktop and,
 * like activations and delays, add to one `journal`, so a test can check their order across
 * several scripts.
 */
import { writeFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import type { Point } from '@common/geometry/point';
import { containsPoint, type Rect } from '@common/geometry/rect';
import { installFakeDesktop } from './fakeDesktop';
import { plainImage } from './fakeImages';

/** An accessibility element: its attributes by name, and what it holds. */
export interface MacElement {
  /**
   * Attributes answer under their own names, except that `AXFrame` comes from `frame`,
   * `AXChildren` and `AXWindows` from `children`, and `AXParent` from the path by which the
   * element was reached.
   */
  [attribute: `AX${string}`]: string | MacElement | undefined;
  frame?: Rect;
  children?: MacElement[];
  /**
   * Its presence alone makes the element list `AXPress` and lets an action succeed.
   */
  onPress?: () => void;
}

interface MacApp {
  name: string;
  pid: number;
  bundleIdentifier?: string;
  hasDockIcon?: boolean;
  element: MacElement;
}

interface MacScene {
  /** The first is in front. */
  apps?: MacApp[];
  windows?: { owner: MacApp; bounds: Rect; layer?: number }[];
  /** Boxes are Vision's: shares of the image, from its bottom-left corner. */
  textLines?: { text: string; box: Rect }[];
}

const displayHeight = 900;
const pixelsPerPoint = 2;
const axFailure = -25212;

/**
 * A macOS desktop whose `osascript` really runs the JavaScript it is given, over a likeness of the Objective-C bridge.
 * That shows the scripts' logic and output to be right, though not their use of the bridge itself.
 */
export function installFakeMac(scene: MacScene = {}) {
  const fake = installFakeDesktop({ os: 'darwin' });
  /** Mouse events, activations and pauses, in order. */
  const journal: string[] = [];
  fake.processes.run.mockImplementation(async (file, args) => {
    if (file === 'screencapture') {
      // The region is the third argument, as `x,y,width,height` in points: `0,0,100,50` writes a
      // picture of 200 by 100 pixels. Its position is ignored.
      const [, , region = '', path = ''] = args;
      const [, , width = 0, height = 0] = region.split(',').map((side) => Number(side) * pixelsPerPoint);
      writeFileSync(path, plainImage({ width, height }).toPNG());
      return '';
    }
    // The script is the fourth argument, and what follows it becomes `argv`.
    const [, , , source, ...argv] = args;
    const bridge = bridgeOver(scene, fake.pointer, journal);
    // The appended call to `run` is the last expression, so its value is what the VM returns and
    // what is printed, with a newline after it.
    return `${runInNewContext(`${source}\nrun(argv)`, { ...bridge, argv })}\n`;
  });
  return { ...fake, journal };
}

const nil = { isNil: () => true };

/**
 * `plain` is what `unwrap` gives back; `members` are what a script can read without unwrapping.
 */
function boxed<Members extends object>(plain: unknown, members?: Members) {
  return { plain, isNil: () => false, ...members };
}

function boxedList(items: unknown[]) {
  // The count is text, `'3'` for three items, so a script that adds to it or compares it strictly
  // must convert it first. An index past the end gives undefined and does not throw.
  return boxed(items, { count: String(items.length), objectAtIndex: (index: number) => items[index] });
}

function boxedApp(app: MacApp | undefined, journal: string[]) {
  if (!app) return nil;
  return boxed(app, {
    processIdentifier: app.pid,
    localizedName: boxed(app.name),
    bundleIdentifier: boxed(app.bundleIdentifier),
    activationPolicy: app.hasDockIcon ? '0' : '1',
    activateWithOptions: () => journal.push(`activate ${app.name}`),
  });
}

function bridgeOver(scene: MacScene, pointer: Point, journal: string[]) {
  const { apps = [], windows = [] } = scene;
  // Goes one level deep and also serves as `deepUnwrap`, so a list meant for that must hold plain
  // values, as the window list does.
  const unwrap = (value?: { plain?: unknown }) => value?.plain;
  const appWith = (pid: number) => apps.find((app) => app.pid === pid);
  const frameworks = {
    ...accessibilityOver(apps),
    ...visionOver(scene),
    ...mouseOver(pointer, journal),
    NSWorkspace: {
      sharedWorkspace: {
        frontmostApplication: boxedApp(apps[0], journal),
        runningApplications: boxedList(apps.map((app) => boxedApp(app, journal))),
      },
    },
    NSRunningApplication: { runningApplicationWithProcessIdentifier: (pid: number) => boxedApp(appWith(pid), journal) },
    CGWindowListCopyWindowInfo: () =>
      boxed(
        windows.map(({ owner, bounds, layer = 0 }) => ({
          kCGWindowOwnerPID: owner.pid,
          kCGWindowOwnerName: owner.name,
          kCGWindowLayer: layer,
          kCGWindowBounds: { X: bounds.x, Y: bounds.y, Width: bounds.width, Height: bounds.height },
        })),
      ),
  };
  return {
    ObjC: { import() {}, bindFunction() {}, unwrap, deepUnwrap: unwrap },
    // An out-parameter is an empty array: the accessibility calls put their result at index 0,
    // where the script then reads it.
    Ref: () => [],
    // Returns at once and notes the pause in milliseconds: a delay of 0.5 becomes `wait 500`.
    delay: (seconds: number) => journal.push(`wait ${seconds * 1000}`),
    $: Object.assign((plain: unknown) => boxed(plain), frameworks),
  };
}

function accessibilityOver(apps: MacApp[]) {
  type Handle = { element: MacElement; parent?: Handle; isNil(): boolean };
  // Elements do not know their parents, so the handle remembers the way down. Each lookup makes a
  // new handle, so two handles of one element are not identical.
  const handleOf = (element: MacElement, parent?: Handle): Handle => ({ element, parent, isNil: () => false });
  const childrenOf = (handle: Handle) => (handle.element.children ?? []).map((child) => handleOf(child, handle));
  // A falsy value is stored too, but reported as a failure. An empty boxed list is an object and
  // so counts as success.
  const answer = (result: unknown[], value: unknown) => {
    result[0] = value;
    return value ? 0 : axFailure;
  };
  const attributeOf = (handle: Handle, name: `AX${string}`) => {
    const { frame, [name]: value } = handle.element;
    if (name === 'AXChildren' || name === 'AXWindows') return boxedList(childrenOf(handle));
    if (name === 'AXParent') return handle.parent;
    if (name === 'AXFrame' && frame) {
      // Scripts get the frame only as descriptive text and must parse it; an x of 10 reads
      // `x:10.000000`.
      const [x, y, w, h] = [frame.x, frame.y, frame.width, frame.height].map((number) => number.toFixed(6));
      const description = `<AXValue 0x6000> {value = x:${x} y:${y} w:${w} h:${h} type = kAXValueCGRectType}`;
      return boxed({}, { description: boxed(description) });
    }
    // Even an empty string is boxed and so succeeds, while a missing attribute stays undefined and
    // fails. An element reached this way has no parent.
    return typeof value === 'string' ? boxed(value) : value && handleOf(value);
  };
  // Children are asked before the element's own frame is tested, so a child that sticks out of its
  // parent is still found. Where siblings overlap, the one listed first wins, and an element
  // without a frame can only pass on a child's answer.
  const innermostAt = (handle: Handle, point: Point): Handle | undefined =>
    childrenOf(handle)
      .map((child) => innermostAt(child, point))
      .find(Boolean) ?? (handle.element.frame && containsPoint(handle.element.frame, point) ? handle : undefined);

  return {
    // Stands for the front app alone, so a search by position from here never finds an element of
    // an app behind it.
    AXUIElementCreateSystemWide: () => handleOf(apps[0]?.element ?? {}),
    AXUIElementCreateApplication: (pid: number) => handleOf(apps.find((app) => app.pid === pid)?.element ?? {}),
    AXUIElementSetMessagingTimeout: () => 0,
    AXUIElementCopyAttributeValue: (handle: Handle, name: { plain: `AX${string}` }, result: unknown[]) =>
      answer(result, attributeOf(handle, name.plain)),
    AXUIElementCopyElementAtPosition: (root: Handle, x: number, y: number, result: unknown[]) =>
      answer(result, innermostAt(root, { x, y })),
    AXUIElementCopyActionNames: ({ element }: Handle, result: unknown[]) =>
      answer(result, boxedList(element.onPress ? [boxed('AXPress')] : [])),
    // Gives the front app's pid, whichever handle is asked.
    AXUIElementGetPid: (_: Handle, result: unknown[]) => answer(result, apps[0]?.pid),
    AXUIElementPerformAction({ element }: Handle) {
      element.onPress?.();
      return element.onPress ? 0 : axFailure;
    },
  };
}

function visionOver({ textLines = [] }: MacScene) {
  // The same lines come back whatever image was given. One `box` serves as both origin and size,
  // since it has the fields of each.
  const results = boxedList(
    textLines.map(({ text, box }) => ({
      boundingBox: { origin: box, size: box },
      topCandidates: () => boxedList([{ string: boxed(text), confidence: 1 }]),
    })),
  );
  return {
    NSData: { dataWithContentsOfFile: boxed },
    NSDictionary: {},
    NSArray: { arrayWithObject: boxed },
    NSBitmapImageRep: { imageRepWithData: () => boxed({}, { pixelsWide: '2880', pixelsHigh: '1800' }) },
    VNRecognizeTextRequest: { alloc: { init: { results } } },
    VNImageRequestHandler: { alloc: { initWithDataOptions: () => ({ performRequestsError: () => true }) } },
  };
}

function mouseOver(pointer: Point, journal: string[]) {
  type MouseEvent = { type: number; point: Point; clickState?: number };
  // Indexed by event type: 1 is `left down` and 5 is `move`.
  const eventNames = ['', 'left down', 'left up', 'right down', 'right up', 'move'];
  return {
    CGEventSourceCreate: boxed,
    CGEventCreateMouseEvent: (_: unknown, type: number, point: Point) => ({ type, point }),
    CGEventSetFlags() {},
    // The field's number is ignored, so whichever integer field is set last counts as the click
    // state.
    CGEventSetIntegerValueField(event: MouseEvent, _: number, clickState: number) {
      event.clickState = clickState;
    },
    CGEventPost(_: number, { type, point, clickState }: MouseEvent) {
      // Changes the shared object in place; replacing it would leave the fake desktop with the old
      // position.
      Object.assign(pointer, point);
      journal.push(`${eventNames[type]} ${point.x},${point.y}${clickState ? ` #${clickState}` : ''}`);
    },
    NSScreen: { screens: boxedList([{ frame: { size: { height: displayHeight } } }]) },
    NSEvent: {
      // A getter, so that a script sees moves made since the bridge was built. Its y counts from
      // the bottom: a pointer at y 100 reads 800.
      get mouseLocation() {
        return { x: pointer.x, y: displayHeight - pointer.y };
      },
    },
  };
}
