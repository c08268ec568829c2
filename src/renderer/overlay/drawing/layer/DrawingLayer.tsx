import type { Size } from '@common/geometry/rect';
import { type Ref, useEffect, useImperativeHandle, useMemo, useState } from 'react';
import type { OverlaySurfaceShare } from '../../page/mouseClaims';
import { InkCanvas } from '../marks/InkCanvas';
import { inkAreaOf } from '../marks/inkPainter';
import { WordMark } from '../marks/WordMark';
import type { DrawingStore } from '../store/drawingStore';
import { Arrangement, type DrawingMove } from './arrangement';
import { DragGroup } from './DragGroup';
import { groupDrawings } from './drawingGroups';
import type { LayerContext } from './layerContext';
import { PlacedCard } from './PlacedCard';
import { PlacedPills } from './PlacedPills';
import { PlacedStage } from './PlacedStage';
import { PenFollower, type PenListener, penRoutesOf } from './penFollower';
import { useStagePreload } from './stageModule';
import { useDrawingSnapshot } from './useDrawingSnapshot';

interface DrawingLayerProps extends PenListener {
  store: DrawingStore;
  displaySize: Size;
  isReducedMotion: boolean;
  /** Filled with where the drawings take the mouse. */
  sharedRef: Ref<OverlaySurfaceShare>;
  onClosed(id: string): void;
  onMoved(move: DrawingMove): void;
  onAsk(question: string): void;
}

/** All that Pavu has drawn on one display, from the bottom up: ink, words, cards, questions and free models. */
export function DrawingLayer(props: DrawingLayerProps) {
  const { store, displaySize, isReducedMotion } = props;
  const { items, reveals, fadingSince } = useDrawingSnapshot(store);
  const [arrangement] = useState(() => new Arrangement(displaySize));
  const [pen] = useState(() => new PenFollower(props));
  const groups = useMemo(() => groupDrawings(items), [items]);
  const inkArea = useMemo(() => inkAreaOf(groups.inkMarks, displaySize), [groups, displaySize]);
  const penRoutes = useMemo(() => penRoutesOf(groups.inkMarks), [groups]);

  useStagePreload();
  useEffect(
    () => (isReducedMotion ? undefined : pen.follow(penRoutes, { items, reveals, fadingSince })),
    [isReducedMotion, pen, penRoutes, items, reveals, fadingSince],
  );
  useImperativeHandle(props.sharedRef, () => ({
    hitTest: (point) => arrangement.hitTest(point, groups, reveals),
    isDragging: () => arrangement.isDragging,
  }));

  const layer: LayerContext = {
    reveals,
    fadingSince,
    displaySize,
    isReducedMotion,
    arrangement,
    penRef: pen.penRef,
    ask: props.onAsk,
    reportMove: (id) => props.onMoved(arrangement.moveOf(id)),
    close(id) {
      if (fadingSince.has(id)) return;
      store.close(id);
      arrangement.setStageHitRect(id, null);
      props.onClosed(id);
    },
  };

  return (
    <div className="absolute inset-0 select-none">
      {inkArea && (
        <InkCanvas
          key={Object.values(inkArea).join()}
          marks={groups.inkMarks}
          area={inkArea}
          reveals={reveals}
          fadingSince={fadingSince}
        />
      )}
      {groups.marks.map(({ id, mark, tone }) => {
        const reveal = reveals.get(id);
        const view = { mark, tone, isReducedMotion, isFading: fadingSince.has(id) };
        return reveal && <WordMark key={id} reveal={reveal} {...view} />;
      })}
      {groups.cards.map((card) => (
        <PlacedCard key={card.paper.id} group={card} layer={layer} />
      ))}
      {groups.freeFollowups.map((set) => (
        <PlacedPills key={set.id} set={set} layer={layer} />
      ))}
      {groups.freeStages.map((stage) => (
        <DragGroup key={stage.scene.id} id={stage.scene.id} layer={layer}>
          {(offset, startDrag) => (
            <PlacedStage
              group={stage}
              layer={layer}
              offset={offset}
              onMoveStart={stage.scene.paperId ? undefined : startDrag}
            />
          )}
        </DragGroup>
      ))}
    </div>
  );
}
