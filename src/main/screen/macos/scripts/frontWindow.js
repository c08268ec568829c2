// Prints the bounds of the front app's first sizeable window.

const minimumWidth = 300;
const minimumHeight = 200;

function run() {
  const front = $.NSWorkspace.sharedWorkspace.frontmostApplication;
  const frontPid = front.isNil() ? -1 : Number(front.processIdentifier);
  const found = windowsOfAtLeast(minimumWidth, minimumHeight).find(({ pid }) => pid === frontPid);
  return JSON.stringify(found ? found.bounds : null);
}
