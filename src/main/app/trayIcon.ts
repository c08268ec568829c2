import { join } from 'node:path';
import { desktop } from '@platform/desktop';

const iconSize = { width: 32, height: 32 };

interface TrayHandlers {
  openSettings(): void;
  openSparks(): void;
}

export class TrayIcon {
  private tray: { destroy(): void } | null = null;

  constructor(private readonly handlers: TrayHandlers) {}

  show(): void {
    const { os, app, images, windows } = desktop();
    if (os === 'darwin' || this.tray) return;
    const icon = images.fromFile(join(app.folder('resources'), 'icon.png'));
    if (!icon) return;
    this.tray = windows.createTray({
      icon: icon.resize(iconSize, 'best'),
      tooltip: 'Pavu',
      menu: [
        { label: 'Open Pavu', onClick: this.handlers.openSettings },
        { label: 'Sparks', onClick: this.handlers.openSparks },
        'separator',
        { label: 'Quit Pavu', onClick: () => app.quit() },
      ],
      onClick: this.handlers.openSettings,
    });
  }

  destroy(): void {
    this.tray?.destroy();
    this.tray = null;
  }
}
