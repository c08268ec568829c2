import type { GlobalRect } from '@common/geometry/spaces';
import type { ExpressiveSpeechProviderId } from '@common/voice/voices';
import type { EncodedImage } from '../messages';
import type { SpeechSink } from '../narration/turnSpeech';
import type { ToolSwitches } from '../tools/pavuTools';
import type { Confirmation } from './confirmation';

/** A screenshot as the brain is shown it. */
export interface TurnScreen {
  /** A JPEG, encoded when it is first read: many captures are only measured and never sent. */
  readonly imageData: Buffer;
  /** The words by which the brain knows this screen. */
  readonly label: string;
  /** The number in the label. A display that gave no picture keeps its number, so this is not the place in a list. */
  readonly screenNumber: number;
  readonly displayBounds: GlobalRect;
  readonly screenshotWidthInPixels: number;
  readonly screenshotHeightInPixels: number;
}

/** Each context is a tagged block written by its own area, or empty. */
export type TurnInput = SpeechSink & {
  /** What the user said, or the instruction of a turn that Pavu starts itself. */
  userText: string;
  memoryContext: string;
  sparksContext: string;
  placesContext: string;
  deskContext: string;
  callContext: string;
  screenHints: string;
  /** The cursor's display first; empty for a turn without screen. */
  screenCaptures: readonly TurnScreen[];
  /** The area that the user circled. */
  lasso?: { text: string; image?: EncodedImage | null } | null;
  nickname?: string | null;
  /** A whisper reply: no nickname filter, and no lines of Pavu's own. */
  isSilent?: boolean;
  /** For a turn that starts before the user has finished. Until it is given, the turn changes nothing. */
  confirmation?: Confirmation;
  turnId: string;
  signal: AbortSignal;
};

export type TurnOptions = ToolSwitches & {
  /** A whisper reply without screen: the whisper prompt alone, and no tools. */
  isLeanWhisper?: boolean;
  expressiveVoice?: ExpressiveSpeechProviderId | null;
  /** For a procedure that the user taught, which the fast tier would describe rather than act out. */
  forcedTier?: 'smart';
};
