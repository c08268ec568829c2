import type { PaperItem } from '@common/drawing/paperItem';
import type { ScenePart, Vector3 } from '@common/drawing/scenePart';
import type { ScreenMark } from '@common/drawing/screenMark';

// All that crosses the sandbox's wall, in either direction, crosses as JSON text.

/** A rectangle as drawing programs spell it. */
export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface ScreenItem extends Box {
  id: number;
  text: string;
  role?: string;
}

/** What a name keeps of a handle: its data, never its methods. */
export interface KeptHandle extends Partial<Box> {
  id: string;
  /** "mark", "paper", "paperItem", "scene" or "part". */
  kind?: string;
  scene?: string;
  paper?: string;
  type?: string;
  shape?: string;
  pos?: number[];
  /** A card with a subtitle starts its drawing area lower. */
  subtitle?: boolean;
  /** The name means the part with all its copies. */
  isRepeated?: boolean;
  /** Never taken from a program: the director knows which are still drawn. */
  copies?: KeptHandle[];
}

/** What a turn's runtime starts from, in screenshot pixels. */
export interface DrawingRuntimeInit {
  /** The start of every id made in the turn. */
  prefix: string;
  screen: { w: number; h: number; free: Box | null };
  items: ScreenItem[];
  kept: Record<string, KeptHandle>;
  maxOps: number;
}

/** A part as the program asked for it: its material may be any word. */
export type RequestedPart = Omit<ScenePart, 'material'> & { material: string; copyOf?: string };

/** What the runtime queues. A program can forge any of it, so the director reads it as unknown data. */
export type DrawingOp =
  | { op: 'say'; text: string }
  | { op: 'followups'; id: string; questions: string[] }
  | { op: 'mark'; id: string; mark: ScreenMark; dashed: boolean }
  | { op: 'paper'; id: string; title: string; subtitle?: string; header?: string; at: unknown; size: [number, number] }
  | { op: 'paperItem'; id: string; paper: string; item: PaperItem }
  | { op: 'scene'; id: string; at: unknown; title?: string }
  | { op: 'part'; id: string; scene: string; part: RequestedPart }
  | { op: 'label'; target: string; text: string }
  | { op: 'move'; target: string; secs: number; to?: number[]; by?: number[]; rotation?: Vector3 }
  | { op: 'animate'; target: string; motion: object }
  | { op: 'recolor'; target: string; color: string }
  | { op: 'erase'; target: string }
  | { op: 'clear' };

export const maximumOpsPerTurn = 4000;
export const maximumNotesPerBeat = 24;
export const maximumNameLength = 32;
export const maximumKeptNames = 1000;
export const maximumSayLength = 400;
export const maximumColorLength = 24;
export const sizeLimitNote = 'the drawing hit its size limit; the rest was left out';

/** The length to which each kind of word mark, or a region's label, is cut. */
export const maximumMarkLengths = { pill: 40, badge: 3, region: 40, text: 120, write: 60 };
export const maximumPathPoints = 400;

export const maximumSceneTitleLength = 50;
export const maximumPartLabelLength = 40;
export const maximumPartPoints = 500;
export const maximumMoveSecs = 20;
/** In seconds. */
export const motionPeriodRange = [0.1, 60] as const;
/** In screenshot pixels. */
export const usualFreeStage = { w: 500, h: 400 };

const maximumQuestions = 3;
const maximumQuestionLength = 80;

/** The follow-up questions that are shown, with each entry turned into text by `read`. */
export function questionsAmong(entries: unknown[], read: (entry: unknown, maximumLength: number) => string): string[] {
  return entries
    .map((entry) => read(entry, maximumQuestionLength).trim())
    .filter(Boolean)
    .slice(0, maximumQuestions);
}
