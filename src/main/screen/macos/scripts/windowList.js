// Goes in front of the scripts that look for a window.

ObjC.import('AppKit');
ObjC.import('CoreGraphics');
ObjC.bindFunction('CGWindowListCopyWindowInfo', ['id', ['unsigned int', 'unsigned int']]);

const onScreenOnly = 1;
const excludeDesktopElements = 16;
const noRelativeWindow = 0;
const normalLayer = 0;

/** The ordinary windows on screen that have at least this size, front to back. */
function windowsOfAtLeast(minimumWidth, minimumHeight) {
  const list = $.CGWindowListCopyWindowInfo(onScreenOnly | excludeDesktopElements, noRelativeWindow);
  return (ObjC.deepUnwrap(list) || [])
    .filter((entry) => entry.kCGWindowLayer === normalLayer && entry.kCGWindowBounds)
    .map(({ kCGWindowOwnerPID: pid, kCGWindowOwnerName: ownerName, kCGWindowBounds: box }) => ({
      pid,
      ownerName,
      bounds: { x: box.X, y: box.Y, width: box.Width, height: box.Height },
    }))
    .filter(({ bounds }) => bounds.width >= minimumWidth && bounds.height >= minimumHeight);
}
