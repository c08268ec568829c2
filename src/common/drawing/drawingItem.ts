import type { DisplayRect } from '../geometry/spaces';
import type { PaperItem } from './paperItem';
import type { PartMotion, ScenePart, Vector3 } from './scenePart';
import type { PointPair, ScreenMark, ScreenTone } from './screenMark';

type DrawnThing =
  | { type: 'mark'; id: string; mark: ScreenMark; tone: ScreenTone; dashed: boolean }
  | {
      type: 'paper';
      id: string;
      rect: DisplayRect;
      /** In the card's own units. */
      size: [width: number, height: number];
      title: string;
      subtitle?: string;
      header?: string;
    }
  | {
      type: 'paperItem';
      id: string;
      paperId: string;
      item: PaperItem;
      /** The id prefix of the turn that drew it. */
      group: string;
    }
  | { type: 'scene'; id: string; rect: DisplayRect; title?: string; paperId?: string; tone?: ScreenTone }
  | {
      type: 'part';
      id: string;
      sceneId: string;
      part: ScenePart;
      /** The first of the parts that it repeats. */
      copyOf?: string;
    }
  | { type: 'animate'; id: string; target: string; motion: PartMotion }
  | { type: 'followups'; id: string; questions: string[]; rect: DisplayRect; paperId?: string };

type DrawingChange =
  | { type: 'move'; id: string; target: string; to?: Vector3 | PointPair; rotation?: Vector3; secs: number }
  | { type: 'label'; id: string; target: string; text: string }
  | { type: 'recolor'; id: string; target: string; color: string }
  | { type: 'erase'; id: string; target: string }
  | {
      type: 'clear';
      id: string;
      /** What carries this id prefix stays. */
      keepPrefix: string;
    };

/** One thing that the overlay draws, or one change to such a thing. */
export type DrawingItem = DrawnThing | DrawingChange;

export type DrawingItemOf<Type extends DrawingItem['type']> = Extract<DrawingItem, { type: Type }>;
