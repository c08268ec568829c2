// Goes in front of every script that asks the accessibility interface.

ObjC.import('AppKit');
ObjC.import('ApplicationServices');

// Declared with object types, so that elements, strings and arrays cross the bridge without casts.
ObjC.bindFunction('AXUIElementCreateSystemWide', ['id', []]);
ObjC.bindFunction('AXUIElementCreateApplication', ['id', ['int']]);
ObjC.bindFunction('AXUIElementSetMessagingTimeout', ['int', ['id', 'float']]);
ObjC.bindFunction('AXUIElementCopyAttributeValue', ['int', ['id', 'id', 'id *']]);
ObjC.bindFunction('AXUIElementCopyActionNames', ['int', ['id', 'id *']]);
ObjC.bindFunction('AXUIElementCopyElementAtPosition', ['int', ['id', 'float', 'float', 'id *']]);
ObjC.bindFunction('AXUIElementGetPid', ['int', ['id', 'int *']]);
ObjC.bindFunction('AXUIElementPerformAction', ['int', ['id', 'id']]);

const success = 0;
const textFieldRoles = ['AXTextField', 'AXTextArea', 'AXSearchField', 'AXComboBox'];
const rolesWithSubroles = ['AXTextField', 'AXCheckBox', 'AXRadioButton', 'AXButton'];
const roleBySubrole = {
  AXSearchField: 'AXSearchField',
  AXSwitch: 'AXSwitch',
  AXToggle: 'AXToggle',
  AXTabButton: 'AXTab',
};

/** Only a time-out set on the system-wide element holds for the elements found later, too. */
function systemWideElement(messagingTimeoutSeconds) {
  const element = $.AXUIElementCreateSystemWide();
  $.AXUIElementSetMessagingTimeout(element, messagingTimeoutSeconds);
  return element;
}

/** Apps built on a browser engine publish their page's controls only once somebody has asked for their role. */
function wakeApplication(pid) {
  const application = $.AXUIElementCreateApplication(pid);
  attribute(application, 'AXRole');
  return application;
}

function present(object) {
  return object && !object.isNil() ? object : null;
}

/** What an accessibility call wrote to its last argument, or null when the call failed. */
function copied(call) {
  const result = Ref();
  return call(result) === success ? present(result[0]) : null;
}

function attribute(element, name) {
  return copied((result) => $.AXUIElementCopyAttributeValue(element, $(name), result));
}

function textOf(element, name) {
  const value = attribute(element, name);
  const plain = value ? ObjC.unwrap(value) : '';
  return typeof plain === 'string' || typeof plain === 'number' ? String(plain) : '';
}

function firstTextOf(element, names) {
  for (const name of names) {
    const text = textOf(element, name).trim();
    if (text) return text;
  }
  return '';
}

function itemsOf(array, limit = Infinity) {
  const length = array ? Math.min(Number(array.count), limit) : 0;
  return Array.from({ length }, (_, index) => array.objectAtIndex(index));
}

/** Search fields, switches and tabs pass for plainer controls and tell what they are in their subrole. */
function roleOf(element) {
  const role = textOf(element, 'AXRole');
  return (rolesWithSubroles.includes(role) && roleBySubrole[textOf(element, 'AXSubrole')]) || role;
}

function isSecureField(element) {
  return ['AXSubrole', 'AXRole'].some((name) => textOf(element, name) === 'AXSecureTextField');
}

function labelOf(element) {
  const ownLabel = firstTextOf(element, ['AXTitle', 'AXDescription', 'AXPlaceholderValue']);
  if (ownLabel) return ownLabel;
  const title = attribute(element, 'AXTitleUIElement');
  return title ? firstTextOf(title, ['AXValue', 'AXTitle']) : '';
}

/** The value that may stand in for a missing name. A field that holds a secret gives its label instead. */
function harmlessValueOf(element, secretLabelPattern) {
  const label = labelOf(element);
  const holdsSecret = isSecureField(element) || new RegExp(secretLabelPattern, 'i').test(label);
  return holdsSecret ? label : textOf(element, 'AXValue').trim();
}

/** The bridge cannot receive a rectangle through a pointer, so it is read from the value's description. */
function frameOf(element) {
  const value = attribute(element, 'AXFrame');
  const match = value && /x:(-?[\d.]+) y:(-?[\d.]+) w:([\d.]+) h:([\d.]+)/.exec(ObjC.unwrap(value.description));
  if (!match) return null;
  const [x, y, width, height] = match.slice(1).map(Number);
  return { x, y, width, height };
}

function frontApplication() {
  return present($.NSWorkspace.sharedWorkspace.frontmostApplication);
}

function nameOfApplication(application) {
  return ObjC.unwrap(application.localizedName) || '';
}
