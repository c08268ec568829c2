import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { Point } from '@common/geometry/point';
import type { PointerEvent, RefObject } from 'react';
import type { FadeTimes, PenPoint, Reveal, Reveals } from '../timeline';
import type { CardEffect } from './cardEffects';
import type { CardItem } from './layout/paperGeometry';

export interface PaperCardProps {
  paper: DrawingItemOf<'paper'>;
  reveal: Reveal;
  /** In the order they were planned, revealed or not; likewise the effects aimed at them. */
  items: readonly CardItem[];
  effects: readonly CardEffect[];
  reveals: Reveals;
  fadingSince: FadeTimes;
  isReducedMotion: boolean;
  /** Shared with the other cards and the stages; each writes only its own entry. */
  penRef: RefObject<Map<string, PenPoint>>;
  /** How far the card has been dragged. The layer moves the card; only the pen has to follow. */
  offset: Point;
  onClose(): void;
  onMoveStart?(press: PointerEvent): void;
  /** The card is now this many points taller than its rect. */
  onGrow(extraHeight: number): void;
}
