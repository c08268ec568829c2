import { buildApp } from './buildApp';

await buildApp('electron');
await buildApp('browser');
