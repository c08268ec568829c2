import { errorMessage } from '@common/errors';
import { projectPath } from '../layerAliases';
import { packageApp } from './packageApp';
import { loadReleaseSettings } from './releaseSettings';

try {
  if (process.platform === 'linux') throw new Error('Pavu is packaged on a Mac for macOS, and on a PC for Windows.');
  const files = await packageApp(loadReleaseSettings(projectPath('')), projectPath('release'));
  console.log(files.join('\n'));
} catch (error) {
  console.error(errorMessage(error));
  process.exit(1);
}
