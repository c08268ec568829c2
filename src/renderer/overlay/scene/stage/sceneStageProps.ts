import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { Point } from '@common/geometry/point';
import type { DisplayRect } from '@common/geometry/spaces';
import type { PointerEvent, RefObject } from 'react';
import type { FadeTimes, PenPoint, Reveals } from '../../drawing/timeline';
import type { PartItem } from '../model/partView';
import type { InteractionPhase } from '../sceneCamera';
import type { SceneEffects } from '../sceneEffects';

export interface SceneStageProps {
  scene: DrawingItemOf<'scene'>;
  /** In plan order, those not yet revealed included. */
  parts: readonly PartItem[];
  effects: SceneEffects;
  reveals: Reveals;
  fadingSince: FadeTimes;
  isReducedMotion: boolean;
  isShown: boolean;
  /** How far the user has dragged the stage, or the card that holds it. */
  offset: Point;
  displayWidth: number;
  penRef: RefObject<Map<string, PenPoint>>;
  onClose(): void;
  /** The rectangle that must take clicks, before `offset`. */
  onHitRectChange(rect: DisplayRect | null): void;
  onInteraction(phase: InteractionPhase): void;
  /** A shift-press, which drags a free stage. */
  onMoveStart?(event: PointerEvent): void;
}
