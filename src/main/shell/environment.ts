// A deployment names its own addresses in the environment or a .env file; these reserved ones reach nobody.
const defaultApiBaseURL = 'https://api.pavu.example/api/v1';
const defaultWebBaseURL = 'https://pavu.example';

/** Empty text counts as not set. Read it when it is needed: the .env files are applied after the modules load. */
export function environmentVariable(name: string): string | undefined {
  return process.env[name] || undefined;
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

/** A run that is driven through the automation port also logs timings and traces. */
export function isTracing(): boolean {
  return environmentVariable('PAVU_TEST_PORT') !== undefined;
}
