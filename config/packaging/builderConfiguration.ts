import { appId } from '@platform/electron/appId';
import type { Configuration } from 'electron-builder';

const entitlements = 'config/packaging/entitlements.plist';

/** Pavu may hear and see everything, so no other program may get its own code to run under Pavu's name. */
const electronFuses: Configuration['electronFuses'] = {
  runAsNode: false,
  enableNodeOptionsEnvironmentVariable: false,
  enableNodeCliInspectArguments: false,
  onlyLoadAppFromAsar: true,
  enableEmbeddedAsarIntegrityValidation: true,
  enableCookieEncryption: true,
  // The pages are files, and load their modules, workers and WebAssembly as such.
  grantFileProtocolExtraPrivileges: true,
  // Changing a fuse breaks the signature, without which even an unsigned build does not start on Apple silicon.
  resetAdHocDarwinSignature: true,
};

const mac: Configuration['mac'] = {
  category: 'public.app-category.productivity',
  // The zip is what the updater downloads.
  target: [
    { target: 'dmg', arch: ['arm64', 'x64'] },
    { target: 'zip', arch: ['arm64', 'x64'] },
  ],
  hardenedRuntime: true,
  entitlements,
  entitlementsInherit: entitlements,
  extendInfo: {
    LSUIElement: true,
    NSMicrophoneUsageDescription: 'Pavu listens when you talk to it, and when you ask it to follow a call.',
    NSAudioCaptureUsageDescription: 'Pavu hears the other side of a call when you ask for notes or help.',
    NSAppleEventsUsageDescription: 'Pavu reads what is in front of you, and opens and closes browser tabs for you.',
  },
};

interface Places {
  bundleFolder: string;
  outputFolder: string;
  updateFeedURL: string;
}

export function builderConfiguration({ bundleFolder, outputFolder, updateFeedURL }: Places): Configuration {
  return {
    appId,
    icon: 'resources/icon.png',
    directories: { output: outputFolder },
    files: [
      'package.json',
      { from: bundleFolder, to: 'out', filter: ['**', '!**/*.map'] },
      '!node_modules/**/*.{map,c,h}',
    ],
    extraResources: [
      { from: 'resources/icon.png', to: 'icon.png' },
      { from: 'resources/fonts/OFL.txt', to: 'Excalifont-OFL.txt' },
    ],
    // The system cannot load a library from inside an archive, and on Windows it looks for others beside it.
    asarUnpack: ['**/*.{node,dll}'],
    // The native modules come built, against an interface that every version of Electron has.
    npmRebuild: false,
    allowMissingDependencies: false,
    electronFuses,
    publish: { provider: 'generic', url: updateFeedURL },
    mac,
    // The input synthesis has no build for Windows on Arm, which runs this one.
    win: { target: { target: 'nsis', arch: 'x64' } },
  };
}
