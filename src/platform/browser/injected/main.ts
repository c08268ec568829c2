import '@bridge/preload';
import { installFrameNotices } from './frameNotices';
import { installInputReports } from './inputReports';
import { installSoundSources } from './soundSources';

// Runs before the page in every frame of the desktop, but not in a frame that a window's own page makes.
if (window.parent === window.top) {
  void tellDesktop({ type: 'attached' });
  installInputReports();
  installSoundSources();
  if (window !== window.top) installFrameNotices();
  addEventListener('load', () => tellDesktop({ type: 'loaded' }));
}
