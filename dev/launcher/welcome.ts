import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import type { Form } from './standInProfile';

const standInLines = [
  'Pavu is starting, with a stand-in for its cloud that runs on this computer. Control+C ends both.',
  '  1. Choose "Sign in to begin". The stand-in signs you in: you need no account, on pavu.example or anywhere else.',
  '  2. Give Pavu an Anthropic or OpenAI key, in the setup or under Settings → Brain. "Pavu Cloud" cannot answer here.',
];

const terminalLines = [
  'macOS gives its permissions to the terminal or editor that runs this command, not to Pavu or Electron.',
  'Allow that app the microphone, Accessibility and Screen Recording, then reopen it and run npm start again.',
];

/** What is running and what to do next. `cloudAddress` is a real cloud's. */
export function welcomeText(form: Form, cloudAddress: string | undefined, platform = process.platform): string {
  const keys = pushToTalkKeysFor(form === 'electron' ? platform : 'linux').label;
  const lines = cloudAddress
    ? [`Pavu is starting, with the cloud at ${cloudAddress}. Control+C ends it.`]
    : [...standInLines, `  3. Hold ${keys} and ask. The models that hear and speak are downloaded at first use.`];
  return [...lines, ...(form === 'electron' && platform === 'darwin' ? terminalLines : [])].join('\n');
}
