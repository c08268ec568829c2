// Prints the status icons of the menu bar: the system's own in mode "apple", those of every menu-bar app in mode "all".

const messagingTimeoutSeconds = 0.15;
const regularActivationPolicy = 0;
const appleMenuExtraOwners = [
  'com.apple.controlcenter',
  'com.apple.systemuiserver',
  'com.apple.Spotlight',
  'com.apple.TextInputMenuAgent',
];

/**
 * The listed system apps are read in both modes, whatever their activation policy. Mode "all" adds
 * the apps whose policy is not regular, which are those without a Dock icon.
 */
function isRead(application, mode) {
  if (appleMenuExtraOwners.includes(ObjC.unwrap(application.bundleIdentifier))) return true;
  return mode === 'all' && Number(application.activationPolicy) !== regularActivationPolicy;
}

function menuBarItemsOf(application) {
  const bar = attribute($.AXUIElementCreateApplication(application.processIdentifier), 'AXExtrasMenuBar');
  // Each child gives an array of one item or none, which flatMap flattens, so icons with no frame
  // or no width disappear from the list. An icon without a description or title goes by its app's
  // name.
  return itemsOf(bar && attribute(bar, 'AXChildren')).flatMap((child) => {
    const frame = frameOf(child);
    if (!frame || frame.width === 0) return [];
    const name = firstTextOf(child, ['AXDescription', 'AXTitle']) || nameOfApplication(application);
    return name ? [{ name, ...frame }] : [];
  });
}

function run([parameters]) {
  const { mode } = JSON.parse(parameters);
  systemWideElement(messagingTimeoutSeconds);
  const applications = itemsOf($.NSWorkspace.sharedWorkspace.runningApplications);
  return JSON.stringify(applications.filter((application) => isRead(application, mode)).flatMap(menuBarItemsOf));
}
