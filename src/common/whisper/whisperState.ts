import { type CallListeningState, idleCallListeningState } from './callListening';
import type { WhisperReply, WhisperSession } from './whisperSession';
import type { WhisperFormat, WhisperLens, WhisperSettings } from './whisperSettings';

/** A detected call that Whisper offers to join. */
export interface CallOffer {
  appName: string;
  shownAt: number;
}

export interface CalendarCallEvent {
  title: string;
  /** ISO time. */
  startsAt: string;
  link: string;
  attendees: string[];
}

export interface WhisperState {
  phase: 'off' | 'starting' | 'on' | 'ending';
  startedAt: number | null;
  listening: CallListeningState;
  lens: WhisperLens;
  format: WhisperFormat;
  prep: string;
  replies: WhisperReply[];
  isThinking: boolean;
  isPaused: boolean;
  pausedAt: number | null;
  /** Paused time before the pause in progress. */
  pausedMs: number;
  isAvailable: boolean;
  offer: CallOffer | null;
  armedEvent: CalendarCallEvent | null;
  hasCalendar: boolean;
  settings: WhisperSettings;
  /** Newest first. */
  history: WhisperSession[];
  /** The session that just ended, for the end card. */
  lastSession: WhisperSession | null;
}

export function emptyWhisperState(settings: WhisperSettings): WhisperState {
  return {
    phase: 'off',
    startedAt: null,
    listening: idleCallListeningState,
    lens: settings.defaultLens,
    format: settings.defaultFormat,
    prep: '',
    replies: [],
    isThinking: false,
    isPaused: false,
    pausedAt: null,
    pausedMs: 0,
    isAvailable: false,
    offer: null,
    armedEvent: null,
    hasCalendar: false,
    settings,
    history: [],
    lastSession: null,
  };
}

/** As the live panel, or as the end card. */
export function isWhisperPanelShown({ phase, lastSession }: WhisperState): boolean {
  return phase !== 'off' || lastSession !== null;
}

export function isWhisperOfferShown(state: WhisperState): state is WhisperState & { offer: CallOffer } {
  return state.phase === 'off' && state.offer !== null;
}
