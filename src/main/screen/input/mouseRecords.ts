import type { GlobalPoint } from '@common/geometry/spaces';

export interface ClickOptions {
  button: 'left' | 'right';
  isDoubleClick: boolean;
  /** On macOS, the app to bring to the front first. */
  activatePid: number | null;
}

export interface Landing {
  /** Where the pointer ended; null when that cannot be told. */
  landed: GlobalPoint | null;
}
