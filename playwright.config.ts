import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { allowRawImports } from './config/rawImports';

allowRawImports();

/** Each journey runs the app, a cloud and a Chromium that draws without a graphics card. */
const coresPerJourney = 2;

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.e2e.ts',
  globalSetup: './e2e/buildFirst.ts',
  tsconfig: './tsconfig.json',
  workers: Math.max(1, Math.floor(availableParallelism() / coresPerJourney)),
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  timeout: 120_000,
  expect: { timeout: 20_000 },
  reporter: 'list',
});
