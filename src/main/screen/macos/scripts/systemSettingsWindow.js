// Prints the bounds of the largest window of System Settings.

const minimumWidth = 400;
const minimumHeight = 300;

function run() {
  const [largest = null] = windowsOfAtLeast(minimumWidth, minimumHeight)
    .filter(({ ownerName }) => ownerName === 'System Settings')
    .map(({ bounds }) => bounds)
    .sort((first, second) => second.width * second.height - first.width * first.height);
  return JSON.stringify(largest);
}
