import type { ExpressiveSpeechProviderId } from '@common/voice/voices';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import type { EncodedImage } from '../messages';
import type { SpeechSink } from '../narration/turnSpeech';
import type { ToolSwitches } from '../tools/pavuTools';
import type { Confirmation } from './confirmation';

export type TurnScreen = Omit<ScreenCapture, 'isCursorScreen'>;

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
