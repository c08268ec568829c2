// Glides the pointer to a global point, clicks there when asked, and prints where the pointer landed.

ObjC.import('AppKit');
ObjC.import('CoreGraphics');

const hidSystemState = 1;
const hidEventTap = 0;
const clickStateField = 1;
const noModifiers = 0;
const activateIgnoringOtherApps = 2;
const mouseMoved = 5;
const buttons = {
  left: { number: 0, down: 1, up: 2 },
  right: { number: 1, down: 3, up: 4 },
};

const glideSteps = 5;
const glideStepSeconds = 0.012;
const arrivalSeconds = 0.05;
const activationSeconds = 0.18;
const buttonHeldSeconds = 0.045;
const betweenClicksSeconds = 0.06;

// Without a source the window server passes the moves and drops the presses.
const source = $.CGEventSourceCreate(hidSystemState);

function post(type, point, button, clickState) {
  const event = $.CGEventCreateMouseEvent(source, type, point, button.number);
  // The source lends the event whichever modifiers it believes are held, and would turn a click into a Control-click.
  $.CGEventSetFlags(event, noModifiers);
  if (clickState) $.CGEventSetIntegerValueField(event, clickStateField, clickState);
  $.CGEventPost(hidEventTap, event);
}

/** The app under the pointer sees it arrive, so that its hover state has settled before any press. */
function glide(start, target) {
  const from = start || target;
  const steps = start ? glideSteps : 1;
  for (let step = 1; step <= steps; step++) {
    const x = from.x + ((target.x - from.x) * step) / steps;
    const y = from.y + ((target.y - from.y) * step) / steps;
    post(mouseMoved, { x, y }, buttons.left);
    delay(glideStepSeconds);
  }
}

/** Cocoa counts from the bottom of the main display, everything else from its top. */
function pointerLocation() {
  const { x, y } = $.NSEvent.mouseLocation;
  const mainHeight = $.NSScreen.screens.objectAtIndex(0).frame.size.height;
  return { x: Math.round(x), y: Math.round(mainHeight - y) };
}

/** A window in the background would spend the click on becoming active. */
function bringToFront(pid) {
  const front = $.NSWorkspace.sharedWorkspace.frontmostApplication;
  if (!front.isNil() && Number(front.processIdentifier) === pid) return;
  const application = $.NSRunningApplication.runningApplicationWithProcessIdentifier(pid);
  if (application.isNil()) return;
  application.activateWithOptions(activateIgnoringOtherApps);
  delay(activationSeconds);
}

function click(target, button, clickCount) {
  for (let clickState = 1; clickState <= clickCount; clickState++) {
    if (clickState > 1) delay(betweenClicksSeconds);
    post(button.down, target, button, clickState);
    delay(buttonHeldSeconds);
    post(button.up, target, button, clickState);
  }
}

function run([parameters]) {
  const { target, start, action, clickCount, pid } = JSON.parse(parameters);
  glide(start, target);
  delay(arrivalSeconds);
  const landed = pointerLocation();
  if (action !== 'move') {
    if (pid) bringToFront(pid);
    click(target, buttons[action], clickCount);
  }
  return JSON.stringify({ landed });
}
