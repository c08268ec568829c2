// Prints what lies under a global point and the control that would take a click there; presses it when asked.

const messagingTimeoutSeconds = 0.4;
/**
 * Counts steps up, not elements: the loop in controlHolding looks at the start and at up to five
 * ancestors, six elements in all.
 */
const maximumClimb = 5;
const maximumValueLength = 60;
const maximumNameLength = 80;

const actionableRoles = [
  'AXButton',
  'AXLink',
  'AXMenuItem',
  'AXMenuBarItem',
  'AXCheckBox',
  'AXRadioButton',
  'AXPopUpButton',
  'AXMenuButton',
  'AXTab',
  'AXSwitch',
  'AXToggle',
  'AXDisclosureTriangle',
  'AXTextField',
  'AXTextArea',
  'AXSearchField',
  'AXComboBox',
  'AXCell',
  'AXRow',
  'AXSlider',
  'AXIncrementor',
];

/**
 * The value comes before the placeholder, so a filled field is named by what it holds. The value
 * is cut to 60 characters first, and whichever name wins is then cut to 80.
 */
function describe(element, secretLabelPattern) {
  const name =
    firstTextOf(element, ['AXTitle', 'AXDescription']) ||
    harmlessValueOf(element, secretLabelPattern).slice(0, maximumValueLength) ||
    firstTextOf(element, ['AXPlaceholderValue']);
  const actions = itemsOf(copied((result) => $.AXUIElementCopyActionNames(element, result)));
  return {
    role: roleOf(element),
    name: name.slice(0, maximumNameLength).trim(),
    frame: frameOf(element),
    canPress: actions.some((action) => ObjC.unwrap(action) === 'AXPress'),
  };
}

/**
 * Climbs from the element under the point, often a label or image inside a button, to the nearest
 * one with an actionable role and a frame. An actionable element without a frame is passed over
 * and the climb goes on.
 */
function controlHolding(start) {
  let element = start;
  for (let climbed = 0; element && climbed <= maximumClimb; climbed++) {
    if (actionableRoles.includes(roleOf(element)) && frameOf(element)) return element;
    element = attribute(element, 'AXParent');
  }
  return null;
}

function processIdOf(element) {
  const result = Ref();
  // A failed call and a process id of 0 both come out as null, which skips the wake-up and the
  // owner lookup in run.
  return ($.AXUIElementGetPid(element, result) === success && Number(result[0])) || null;
}

function run([parameters]) {
  const { x, y, shouldPress, secretLabelPattern } = JSON.parse(parameters);
  const systemWide = systemWideElement(messagingTimeoutSeconds);
  const element = copied((result) => $.AXUIElementCopyElementAtPosition(systemWide, x, y, result));
  if (!element) return 'null';

  const pid = processIdOf(element);
  if (pid) wakeApplication(pid);
  const owner = pid && present($.NSRunningApplication.runningApplicationWithProcessIdentifier(pid));
  const { role, name } = describe(element, secretLabelPattern);
  const control = controlHolding(element);
  // Properties are evaluated in order, so the control is described before the press can change it.
  // In pressed, null means that no press was tried and false that the action did not succeed.
  return JSON.stringify({
    appName: (owner && nameOfApplication(owner)) || null,
    pid,
    hit: { role, name },
    control: control && describe(control, secretLabelPattern),
    pressed: shouldPress && control ? $.AXUIElementPerformAction(control, $('AXPress')) === success : null,
  });
}
