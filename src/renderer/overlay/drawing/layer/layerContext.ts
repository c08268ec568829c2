import type { Size } from '@common/geometry/rect';
import type { RefObject } from 'react';
import type { DrawingSnapshot } from '../store/drawingStore';
import type { PenPoint } from '../timeline';
import type { Arrangement } from './arrangement';

/** What the layer hands down to every card, stage and set of pills. */
export interface LayerContext extends Pick<DrawingSnapshot, 'reveals' | 'fadingSince'> {
  displaySize: Size;
  isReducedMotion: boolean;
  penRef: RefObject<Map<string, PenPoint>>;
  arrangement: Arrangement;
  close(id: string): void;
  reportMove(id: string): void;
  ask(question: string): void;
}
