// Prints the title of the front app's focused window.

const messagingTimeoutSeconds = 0.4;

function run() {
  const front = frontApplication();
  if (!front) return 'null';
  systemWideElement(messagingTimeoutSeconds);

  const window = attribute($.AXUIElementCreateApplication(front.processIdentifier), 'AXFocusedWindow');
  return JSON.stringify(window ? textOf(window, 'AXTitle') : null);
}
