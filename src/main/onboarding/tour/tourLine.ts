import type { TourDemo } from '@common/onboarding/tourState';

export interface TourCue {
  /** Something for the orb to act out, or a change of the tour's state. */
  action: TourDemo | (() => void);
  /** The phrase at which it fires. Without one, it fires as the line starts to sound. */
  at?: string;
}

export interface TourLine {
  /** May hold voice cues such as "[warmly]". */
  text: string;
  /** For when the text would open with the same word as the last thing Pavu said. */
  alternatives?: string[];
  cues?: TourCue[];
  /** The pause before this line when it directly follows another line of the tour. */
  chainBeatMs?: number;
  /** The quiet that it needs when it follows anything else. */
  minQuietMs?: number;
  /** Asked when its turn comes. A line that the user has overtaken is dropped. */
  isOutdated?(): boolean;
  /** Also called when the line was cut off by the user or never sounded, but not when the tour silenced it. */
  onSpoken?(): void;
}
