import { loadDotEnvFileIfPresent, namesLoadedFromDotEnv } from '@main/shell/dotEnv';
import { type StandInCloud, type StandInCloudOptions, startStandInCloud } from '../cloud/standInCloud';

const firstParentId = process.ppid;
const parentCheckIntervalMs = 200;

export function hasDisplay(): boolean {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
}

/** The app reads the rest of a .env file itself. What it inherited from here, it would pass on to the sparks' commands. */
export function loadOwnVariables(folder: string): void {
  loadDotEnvFileIfPresent(folder);
  for (const name of namesLoadedFromDotEnv) {
    if (!name.startsWith('PAVU_')) delete process.env[name];
  }
}

/** Runs `work` with a stand-in cloud, or with null when the environment names a real one. */
export async function withCloud<Result>(
  options: StandInCloudOptions,
  work: (cloud: StandInCloud | null) => Promise<Result>,
): Promise<Result> {
  const cloud = process.env.PAVU_API_BASE_URL ? null : await startStandInCloud(options);
  try {
    return await work(cloud);
  } finally {
    await cloud?.close();
  }
}

/** A signal sent to npm ends only the shell between it and this process, so a lost parent counts as one too. */
export function stopSignal(): Promise<'stopped'> {
  return new Promise((resolve) => {
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => resolve('stopped'));
    setInterval(() => process.ppid !== firstParentId && resolve('stopped'), parentCheckIntervalMs).unref();
  });
}
