import { loadDotEnvFileIfPresent } from '@main/shell/dotEnv';

export interface ReleaseSettings {
  updateFeedURL: string;
  builtInVariables: Record<string, string>;
}

const addresses = ['PAVU_API_BASE_URL', 'PAVU_WEB_BASE_URL', 'PAVU_UPDATE_URL'];
const builtInNames = ['PAVU_API_BASE_URL', 'PAVU_WEB_BASE_URL', 'POSTHOG_API_KEY', 'POSTHOG_HOST'];

/** From the environment, and for what that lacks from the folder's .env file. */
export function loadReleaseSettings(folder: string): ReleaseSettings {
  loadDotEnvFileIfPresent(folder);
  return readReleaseSettings(process.env);
}

/** An installed Pavu has no stand-in beside it, so a release without its addresses could do nothing. */
export function readReleaseSettings(env: NodeJS.ProcessEnv): ReleaseSettings {
  const missing = addresses.filter((name) => !/^https?:$/.test(URL.parse(env[name] ?? '')?.protocol ?? ''));
  if (missing.length > 0) throw new Error(`A release needs a web address in ${missing.join(', ')}.`);
  return {
    updateFeedURL: env.PAVU_UPDATE_URL ?? '',
    builtInVariables: Object.fromEntries(builtInNames.flatMap((name) => (env[name] ? [[name, env[name]]] : []))),
  };
}
