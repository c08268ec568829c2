/*
 * Decodes the script and parameters from PowerShell's input, records them in `runs` and prints the
 * test's answer as JSON.
 */
import { installFakeDesktop } from './fakeDesktop';

const scale = 1.5;

/** A Windows desktop at 150 %, whose PowerShell prints what `answer` gives for the script that it was sent. */
export function installFakeWindowsPC(answer: (script: string) => unknown = () => null) {
  const fake = installFakeDesktop({ os: 'win32' });
  const runs: { input: string; script: string; parameters: unknown }[] = [];
  fake.processes.run.mockImplementation(async (_file, _args, { input = '' }) => {
    // The first encoded literal is the parameters and the second the script; without a first one,
    // `JSON.parse` throws.
    const [parameters = '', script = ''] = [...input.matchAll(/FromBase64String\('(.*?)'\)/g)].map(([, encoded = '']) =>
      Buffer.from(encoded, 'base64').toString(),
    );
    runs.push({ input, script, parameters: JSON.parse(parameters) });
    // An undefined answer prints an empty line, whereas null prints `null`.
    return `${JSON.stringify(answer(script)) ?? ''}\r\n`;
  });
  // Point 100 becomes pixel 150, and the two below reverse it.
  fake.displays.pointToPhysical = ({ x, y }) => ({ x: x * scale, y: y * scale });
  fake.displays.physicalToPoint = ({ x, y }) => ({ x: x / scale, y: y / scale });
  fake.displays.physicalToPointRect = (rect) => ({
    ...fake.displays.physicalToPoint(rect),
    width: rect.width / scale,
    height: rect.height / scale,
  });
  return { ...fake, runs };
}
