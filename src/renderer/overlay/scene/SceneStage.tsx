/*
 * Draws one scene as an absolutely placed box and ties its renderer, which runs frame by frame, to
 * the React elements laid over the canvas. Changed parts, reveals, fades and effects go down to
 * the renderer through an effect. Each frame comes back through `onFrame`, which moves the pill
 * and the labels directly through refs. React state changes only when the set of labels does, so
 * an ordinary frame causes no render here.
 */
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import { rectStyle } from '@renderer/shared/dom/rectStyle';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { fadeTransition } from '../drawing/timeline';
import type { FrameInfo } from './frameInfo';
import { hitRectOf, pillRise } from './stage/freeStageLayout';
import { layOutLabels, type PlacedLabel } from './stage/labelLayout';
import { labelRoomOf, marginsOnCard } from './stage/labelRoom';
import { type LabelledPart, StageLabels, type StageLabelsHandle } from './stage/StageLabels';
import type { SceneStageProps } from './stage/sceneStageProps';
import { placePill, TitlePill } from './stage/TitlePill';
import { useSceneRenderer } from './stage/useSceneRenderer';
import { useStageReports } from './stage/useStageReports';

/** One self-building model with its labels, on a card or free on the screen. */
export function SceneStage(props: SceneStageProps) {
  const { scene, parts, effects, reveals, fadingSince, isReducedMotion, isShown, onMoveStart } = props;
  const isOnPaper = scene.paperId !== undefined;
  const box = useRef<HTMLDivElement>(null);
  const pill = useRef<HTMLDivElement>(null);
  const labels = useRef<StageLabelsHandle>(null);
  const placed = useRef<PlacedLabel[]>([]);
  const labelsKey = useRef('');
  const [labelledParts, setLabelledParts] = useState<LabelledPart[]>([]);
  const report = useStageReports(props);

  const renderer = useSceneRenderer(box, {
    size: scene.rect,
    isReducedMotion,
    isOnLightBackdrop: isOnPaper || scene.tone === 'light',
    marginsFor: isOnPaper ? marginsOnCard : () => ({ beside: 0, above: pillRise }),
    onInteraction: props.onInteraction,
    onFrame({ bounds, anchors, activePoint }: FrameInfo) {
      const key = anchors.map(({ partId, label }) => `${partId}:${label}`).join('|');
      // Anchors move on nearly every frame while a model turns, so only part ids and wording are
      // compared, as in `a:Sun|b:Moon`. Positions kept in the state go stale; the live ones reach
      // the labels through `place` below.
      if (key !== labelsKey.current) setLabelledParts(anchors);
      labelsKey.current = key;
      report.pen(activePoint);
      // On paper no pill is mounted, so neither a hit rectangle nor a pill position is worked out.
      if (pill.current) {
        report.hitRect(bounds && hitRectOf(bounds, scene.rect, pill.current.offsetWidth));
        placePill(pill.current, bounds, scene.rect.height);
      }
      // The last layout is handed back in as the starting point for the next. Without bounds it is
      // emptied, so a model that reappears is laid out afresh.
      placed.current = bounds ? layOutLabels(anchors, bounds, labelRoomOf(props), placed.current) : [];
      labels.current?.place(placed.current);
    },
  });

  useEffect(
    () => renderer?.update(parts, reveals, fadingSince, effects),
    [renderer, parts, reveals, fadingSince, effects],
  );
  useEffect(() => {
    // New labels are placed by the next frame, and a model at rest would draw none.
    if (labelledParts.length > 0) renderer?.wake();
  }, [renderer, labelledParts]);

  function takeShiftPress(event: PointerEvent) {
    // This runs in the capture phase, so a shift press starts a move before the close button or a
    // label can take it. Other presses pass through untouched.
    if (!onMoveStart || !isPrimaryButton(event) || !event.shiftKey) return;
    event.preventDefault();
    event.stopPropagation();
    onMoveStart(event);
  }

  const opacity = isShown && !fadingSince.has(scene.id) ? 1 : 0;
  // Until the renderer exists it counts as able to draw, or the apology would flash up at each
  // mount.
  const canDraw = renderer?.canDraw ?? true;
  return (
    <div
      ref={box}
      data-scene={scene.id}
      className="absolute"
      style={{
        ...rectStyle(scene.rect),
        opacity,
        transition: fadeTransition,
        visibility: isShown ? 'visible' : 'hidden',
      }}
      onPointerDownCapture={takeShiftPress}
    >
      {!canDraw && (
        <p className="pointer-events-none absolute inset-0 m-auto size-fit max-w-36 text-center text-pavu-pencil text-[13px]">
          3-D models can’t be shown on this computer.
        </p>
      )}
      <StageLabels ref={labels} parts={labelledParts} isOnPaper={isOnPaper} hasLeaders={canDraw} />
      {!isOnPaper && <TitlePill ref={pill} title={scene.title} onClose={props.onClose} />}
    </div>
  );
}
