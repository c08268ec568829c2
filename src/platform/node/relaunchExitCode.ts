/** The exit code by which a development run asks its launcher to start it again. */
export const relaunchExitCode = 75;
