// Run by the test beside it: starts a packaged main script as on the named system, and prints what a new user would see.
import { once } from 'node:events';
import { registerHooks } from 'node:module';
import { basename } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';

const [mainScript = '', resourcesPath, userData = '', platform] = process.argv.slice(2);
Object.defineProperty(process, 'platform', { value: platform });
Object.assign(process, {
  resourcesPath,
  getSystemVersion: () => '15.0',
  // The native libraries are another system's.
  dlopen: (library: { exports: object }) => (library.exports = new Proxy({}, { get: () => () => {} })),
});

const fakeURL = new URL('../../dev/testing/fakes/fakeElectron.ts', import.meta.url).href;
registerHooks({ resolve: (name, context, next) => next(name === 'electron' ? fakeURL : name, context) });
const { app, machine } = await import('@dev/testing/fakes/fakeElectron');
for (const folder of ['userData', 'home', 'temp']) app.setPath(folder, userData);

process.on('unhandledRejection', () => setImmediate(() => process.exit(1)));
await import(pathToFileURL(mainScript).href);
while (!machine.windows.some(({ state }) => state === 'shown')) await setTimeout(10);

const { isInDock, hasTray } = machine;
const windows = Object.fromEntries(machine.windows.map(({ url, state }) => [basename(url, '.html'), state]));
const hasQuit = once(app, 'quit');
app.quit();
await hasQuit;
console.log(JSON.stringify({ isInDock, hasTray, windows }));
process.exit(0);
