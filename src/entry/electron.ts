import { startApp } from '@main/app/startApp';
import { installDesktop } from '@platform/desktop';
import { createElectronDesktop } from '@platform/electron/electronDesktop';

installDesktop(createElectronDesktop());
// Not awaited: Electron becomes ready only once this module has finished loading.
void startApp();
