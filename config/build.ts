import { rmSync } from 'node:fs';
import { buildApp } from './buildApp';
import { projectPath } from './layerAliases';

// From nothing, since a release also takes values from the environment.
rmSync(projectPath('out'), { recursive: true, force: true });
await buildApp('electron');
