import type { DrawingItemOf } from '@common/drawing/drawingItem';
import { useLayoutEffect, useRef } from 'react';
import { FollowUpPills } from './FollowUpPills';
import type { LayerContext } from './layerContext';

interface PlacedPillsProps {
  set: DrawingItemOf<'followups'>;
  layer: LayerContext;
  shiftDown?: number;
}

export function PlacedPills({ set, layer, shiftDown = 0 }: PlacedPillsProps) {
  const rowRef = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => layer.arrangement.setPillRowHeight(set.id, rowRef.current?.offsetHeight ?? 0));

  const reveal = layer.reveals.get(set.id);
  if (!reveal) return null;
  return (
    <FollowUpPills
      ref={rowRef}
      set={set}
      shiftDown={shiftDown}
      reveal={reveal}
      isFading={layer.fadingSince.has(set.id)}
      isReducedMotion={layer.isReducedMotion}
      onAsk={layer.ask}
    />
  );
}
