import { powerShellPath } from '@main/screen/windows/powerShell';
import { namesLoadedFromDotEnv } from '@main/shell/dotEnv';
import { desktop } from '@platform/desktop';
import { bubblewrapOptions } from './bubblewrap';
import { powerShellArguments } from './powerShellCommand';
import { ensureSandboxProfile } from './sandboxProfile';

export interface LaunchSpec {
  file: string;
  args: string[];
  /** Said in place of the system's message when the program is not installed. */
  whenMissing?: string;
}

const ownVariable = /^(?:PAVU_|POSTHOG_|OPENAI_API_KEY$|ELECTRON_RUN_AS_NODE$|ELECTRON_RENDERER_URL$)/i;

/** Launchers are named by their full path: one found through PATH could have been planted by an earlier command. */
export async function launchSpec(command: string, realWorkspace: string): Promise<LaunchSpec> {
  // A login shell, so that the user's own PATH applies.
  const shell = ['/bin/zsh', '-lc', command];
  switch (desktop().os) {
    case 'win32':
      return { file: powerShellPath(), args: powerShellArguments(command) };
    case 'darwin':
      return {
        file: '/usr/bin/sandbox-exec',
        args: ['-f', ensureSandboxProfile(), '-D', `WORKSPACE=${realWorkspace}`, ...shell],
      };
    case 'linux':
      return {
        file: '/usr/bin/bwrap',
        args: [...(await bubblewrapOptions(realWorkspace)), ...shell],
        whenMissing: 'Not run: on Linux, commands need the bubblewrap sandbox. Install the "bubblewrap" package.',
      };
  }
}

/** The app's environment without Pavu's own keys and settings, made plain for programs that nobody watches. */
export function commandEnvironment(realWorkspace: string): NodeJS.ProcessEnv {
  const inherited = Object.entries(process.env).filter(
    ([name]) => !ownVariable.test(name) && !namesLoadedFromDotEnv.has(name),
  );
  return {
    ...Object.fromEntries(inherited),
    PAVU_SPARK_WORKSPACE: realWorkspace,
    TERM: 'dumb',
    NO_COLOR: '1',
    CI: '1',
  };
}
