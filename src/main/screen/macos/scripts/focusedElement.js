// Prints the element of the front app that has keyboard focus.

const messagingTimeoutSeconds = 0.3;

function describe(element, maximumValueLength) {
  const role = roleOf(element);
  const isSecure = isSecureField(element);
  // A selected text range marks an element as editable even when its role is not among the text
  // field roles.
  const isEditable = textFieldRoles.includes(role) || attribute(element, 'AXSelectedTextRange') !== null;
  // The value of a secure field is not read here. Text longer than maximumValueLength is reported
  // as null rather than cut, so a caller does not take part of a value for the whole.
  const text = isEditable && !isSecure ? textOf(element, 'AXValue') : null;
  return {
    role: role || null,
    isEditable,
    value: text !== null && text.length <= maximumValueLength ? text : null,
    label: labelOf(element) || null,
    isSecure,
  };
}

function run([parameters]) {
  const { maximumValueLength } = JSON.parse(parameters);
  const front = frontApplication();
  if (!front) return 'null';
  systemWideElement(messagingTimeoutSeconds);

  const focused = attribute(wakeApplication(front.processIdentifier), 'AXFocusedUIElement');
  // Without a focused element the app's name is still printed, with the same keys as a full
  // description.
  const description = focused
    ? describe(focused, maximumValueLength)
    : { role: null, isEditable: false, value: null, label: null, isSecure: false };
  return JSON.stringify({ appName: nameOfApplication(front), ...description });
}
