export const deskFieldKinds = ['phone', 'email', 'password', 'otp', 'text'] as const;
export type DeskFieldKind = (typeof deskFieldKinds)[number];

/** How far a guided sign-in has come. */
export interface DeskGuideProgress {
  state: 'running' | 'stuck' | 'done';
  /** Counted from 0. */
  step: number;
  of: number;
  note: string | null;
  /** Something that the user has to do away from the page. */
  instruction: string | null;
}

/** A take-over: the user drives the Desk's browser. */
export interface DeskLiveState {
  status: 'idle' | 'starting' | 'waiting' | 'live' | 'ended' | 'error';
  site: string | null;
  recipe: { id: string; name: string } | null;
  progress: DeskGuideProgress | null;
  /** A value that the guide asks for. */
  ask: { field: DeskFieldKind; label: string; step: number; of: number } | null;
  /** The field that has the focus on the Desk's page. */
  focus: { field: DeskFieldKind; label: string } | null;
  /** The guide is stuck and asks whether it may send a picture of the page. */
  isReportAsked: boolean;
  isDeskOnline: boolean;
  url: string | null;
  message: string | null;
  /** How it ended; `null` when it was just closed. */
  signedIn: boolean | null;
  /** A task that waited for this sign-in carries on. */
  continued: boolean;
  /** It takes over a page rather than a sign-in. */
  page: boolean;
}

export const idleDeskLiveState: DeskLiveState = {
  status: 'idle',
  site: null,
  recipe: null,
  progress: null,
  ask: null,
  focus: null,
  isReportAsked: false,
  isDeskOnline: false,
  url: null,
  message: null,
  signedIn: null,
  continued: false,
  page: false,
};

/** The size of the Desk's browser, unless a frame says otherwise. */
export const deskFrameSize = { width: 1280, height: 800 };

export interface DeskFrame {
  /** A JPEG data URL. */
  src: string;
  width: number;
  height: number;
}

/** `x` and `y` are fractions of the picture; `modifiers` is a bit set: alt 1, ctrl 2, meta 4, shift 8. */
export type DeskLiveInput =
  | {
      type: 'mouse';
      kind: 'move' | 'down' | 'up';
      x: number;
      y: number;
      button: 'left' | 'middle' | 'right';
      clicks: number;
      modifiers: number;
    }
  | { type: 'mouse'; kind: 'wheel'; x: number; y: number; deltaX: number; deltaY: number; modifiers: number }
  | { type: 'key'; kind: 'down' | 'up'; key: string; code: string; text?: string; modifiers: number }
  | { type: 'text'; text: string }
  | { type: 'navigate'; url: string }
  | { type: 'value'; text: string; submit: boolean }
  | { type: 'report'; screenshot: boolean };
