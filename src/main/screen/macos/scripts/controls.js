// Prints the named controls of the front window, breadth first, with their frames in global points.

const messagingTimeoutSeconds = 0.1;
const walkBudgetMs = 1100;
const maximumVisits = 1500;
const maximumDepth = 16;
const maximumChildren = 200;
const maximumNameLength = 60;

/**
 * The keys double as the filter: a role that is missing here is walked through for its children
 * but not reported itself. Several roles may share a word, as AXPopUpButton and AXMenuButton do.
 */
const roleWords = {
  AXButton: 'button',
  AXTextField: 'field',
  AXTextArea: 'text area',
  AXSearchField: 'search field',
  AXCheckBox: 'checkbox',
  AXRadioButton: 'option',
  AXPopUpButton: 'menu button',
  AXMenuButton: 'menu button',
  AXLink: 'link',
  AXSlider: 'slider',
  AXComboBox: 'combo box',
  AXTab: 'tab',
  AXDisclosureTriangle: 'disclosure',
  AXIncrementor: 'stepper',
  AXSwitch: 'switch',
  AXToggle: 'toggle',
  AXMenuItem: 'menu item',
  AXCell: 'cell',
};

function frontWindow() {
  const front = frontApplication();
  if (!front) return null;
  const application = wakeApplication(front.processIdentifier);
  return attribute(application, 'AXFocusedWindow') || itemsOf(attribute(application, 'AXWindows'), 1)[0];
}

/**
 * Title and description win for any role. After that only text fields try a placeholder and then
 * their value, and only links and cells try their value; any other role without a title gets an
 * empty name, which makes controlOf drop it.
 */
function nameOf(element, role, secretLabelPattern) {
  const title = firstTextOf(element, ['AXTitle', 'AXDescription']);
  if (title) return title;
  if (textFieldRoles.includes(role)) {
    return firstTextOf(element, ['AXPlaceholderValue']) || harmlessValueOf(element, secretLabelPattern);
  }
  return role === 'AXLink' || role === 'AXCell' ? firstTextOf(element, ['AXValue']) : '';
}

function controlOf(element, secretLabelPattern) {
  const role = roleOf(element);
  // An unlisted role short-circuits here, so no frame is asked for.
  const frame = roleWords[role] && frameOf(element);
  if (!frame || frame.width <= 0 || frame.height <= 0) return null;
  // Trimming after the cut removes a space left at the end, and turns a blank name into an empty
  // one, so the control is left out.
  const name = nameOf(element, role, secretLabelPattern).slice(0, maximumNameLength).trim();
  return name ? { role: roleWords[role], name, x: frame.x, y: frame.y, w: frame.width, h: frame.height } : null;
}

function run([parameters]) {
  const { secretLabelPattern } = JSON.parse(parameters);
  const deadline = Date.now() + walkBudgetMs;
  systemWideElement(messagingTimeoutSeconds);

  const root = frontWindow();
  const queue = root ? [{ element: root, depth: 0 }] : [];
  const controls = [];
  // The queue grows while it is being walked, so its length is read again on each pass. Running
  // out of time or visits ends the walk with the controls found so far, the shallowest first.
  for (let visits = 0; visits < Math.min(queue.length, maximumVisits) && Date.now() < deadline; visits++) {
    const { element, depth } = queue[visits];
    const control = controlOf(element, secretLabelPattern);
    if (control) controls.push(control);
    // An element at depth 16 is still reported; just its children are skipped.
    if (depth >= maximumDepth) continue;
    for (const child of itemsOf(attribute(element, 'AXChildren'), maximumChildren)) {
      queue.push({ element: child, depth: depth + 1 });
    }
  }
  return JSON.stringify(controls);
}
