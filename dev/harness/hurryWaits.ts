// Loaded into the app's process ahead of the app. Waits are picked by the source file that starts them, since hurrying
// every timer would also cut short the time limits, which a busy machine then could not meet.

const shortestHurriedMs = 5000;
const speedUp = 20;

const hurriedFiles = process.env.PAVU_HURRIED_FILES?.split(',') ?? [];

function isCalledFromHurriedFile(): boolean {
  const { stack = '' } = new Error();
  return hurriedFiles.some((file) => stack.includes(`${file}:`));
}

globalThis.setTimeout = new Proxy(setTimeout, {
  apply(start, self, [run, delayMs, ...values]) {
    const isHurried = delayMs >= shortestHurriedMs && isCalledFromHurriedFile();
    return Reflect.apply(start, self, [run, isHurried ? delayMs / speedUp : delayMs, ...values]);
  },
});
