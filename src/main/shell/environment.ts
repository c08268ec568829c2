// A release is built with its own addresses; these reserved ones reach nobody.
const defaultApiBaseURL = 'https://api.pavu.example/api/v1';
const defaultWebBaseURL = 'https://pavu.example';

/** What a release was built with. The bundler puts the text in the variable's place. */
const builtInVariables: Record<string, string> = JSON.parse(process.env.PAVU_BUILT_IN_VARIABLES ?? '{}');

/** Empty text counts as not set. Read it when it is needed: the .env files are applied after the modules load. */
export function environmentVariable(name: string): string | undefined {
  return process.env[name] || builtInVariables[name] || undefined;
}

export function baseURLVariable(name: string): string | undefined {
  return environmentVariable(name)?.replace(/\/$/, '');
}

export function apiBaseURL(): string {
  return baseURLVariable('PAVU_API_BASE_URL') ?? defaultApiBaseURL;
}

export function webBaseURL(): string {
  return baseURLVariable('PAVU_WEB_BASE_URL') ?? defaultWebBaseURL;
}

/** How the product's own website is named to the user, even in a run that signs in somewhere else. */
export function websiteDomain(): string {
  return new URL(builtInVariables.PAVU_WEB_BASE_URL ?? defaultWebBaseURL).hostname.replace(/^www\./, '');
}

/** A run that is driven through the automation port also logs timings and traces. */
export function isTracing(): boolean {
  return environmentVariable('PAVU_TEST_PORT') !== undefined;
}
