/** The bundle id on macOS. On Windows it ties Pavu's notifications to the shortcut that the installer makes. */
export const appId = 'app.pavu.desktop';
