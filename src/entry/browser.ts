/*
 * Installs the browser's desktop, then starts the app without awaiting it.
 */
import { startApp } from '@main/app/startApp';
import { createBrowserDesktop } from '@platform/browser/browserDesktop';
import { installDesktop } from '@platform/desktop';
import { version } from '../../package.json';

installDesktop(createBrowserDesktop(version));
void startApp();
