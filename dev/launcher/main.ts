/*
 * Turns the command line into one way of running Pavu and exits with the code that this run gives.
 * The flags are checked first, then the user's own variables are loaded, and then the first way
 * that fits is taken. Without a display or a flag that decides, it falls back to a sample
 * question.
 */
import { parseArgs } from 'node:util';
import { errorMessage } from '@common/errors';
import { askOnce, runDemo } from './demo';
import { runPersonal } from './personal';
import { hasDisplay, loadOwnVariables } from './surroundings';

const sampleQuestion = 'Where do I send my reply?';
const samplePicture = 'out/desktop.png';

const usage = `npm start                                   run Pavu
npm start -- --demo                         a throw-away profile, signed in, with sample data
npm start -- --ask TEXT [--shot FILE.png]   ask the demo one question, and save a picture of the answer
npm start -- --reload                       load the pages from a server that refreshes them as you edit
npm start -- --browser                      use the browser form even where Electron can be had`;

const options = {
  demo: { type: 'boolean' },
  ask: { type: 'string' },
  shot: { type: 'string' },
  reload: { type: 'boolean' },
  browser: { type: 'boolean' },
  help: { type: 'boolean' },
} as const;

function readFlags() {
  try {
    // parseArgs is strict by default and throws on an unknown flag or a missing value, so these
    // mistakes also end up above the usage text.
    const { values: flags } = parseArgs({ options });
    if (flags.ask?.trim() === '') throw new Error('--ask needs a question.');
    if (flags.shot && !flags.ask) throw new Error('--shot goes with --ask.');
    return flags;
  } catch (error) {
    throw new Error(`${errorMessage(error)}\n\n${usage}`);
  }
}

async function launch(): Promise<number> {
  const flags = readFlags();
  if (flags.help) {
    console.log(usage);
    return 0;
  }
  loadOwnVariables(process.cwd());
  if (flags.ask) return askOnce(flags.ask, flags.shot);
  // Comes before the demo and the personal run, since both copy process.env for the app and would
  // otherwise miss the page server's address.
  if (flags.reload) await servePages();
  if (flags.demo) return runDemo();
  if (hasDisplay()) return runPersonal(flags.browser ?? false);

  console.log(`There is no display here, so Pavu answers one sample question: "${sampleQuestion}"`);
  return askOnce(sampleQuestion, samplePicture);
}

async function servePages(): Promise<void> {
  const [{ createServer }, { pages }] = await Promise.all([import('vite'), import('../../config/bundles')]);
  const server = await (await createServer(pages())).listen();
  process.env.PAVU_PAGE_SERVER_URL = server.resolvedUrls?.local[0];
}

const exitCode = await launch().catch((error) => {
  console.error(errorMessage(error));
  return 1;
});
// An explicit exit is needed because a listening page server would keep the process alive.
process.exit(exitCode);
