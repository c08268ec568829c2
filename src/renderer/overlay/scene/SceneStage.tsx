import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { Point } from '@common/geometry/point';
import type { DisplayRect } from '@common/geometry/spaces';
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import { rectStyle } from '@renderer/shared/dom/rectStyle';
import { type PointerEvent, type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { type FadeTimes, fadeTransition, type PenPoint, type Reveals } from '../drawing/timeline';
import type { FrameInfo, StageBounds } from './frameInfo';
import type { PartItem } from './model/partView';
import type { InteractionPhase, StageMargins } from './sceneCamera';
import type { SceneEffects } from './sceneEffects';
import { hitRectOf, pillPosition, pillRise } from './stage/freeStageLayout';
import { type LabelRoom, labelGap, layOutLabels, type PlacedLabel } from './stage/labelLayout';
import { estimateLabelWidth, type LabelledPart, StageLabels, type StageLabelsHandle } from './stage/StageLabels';
import { TitlePill } from './stage/TitlePill';
import { useSceneRenderer } from './stage/useSceneRenderer';

interface SceneStageProps {
  scene: DrawingItemOf<'scene'>;
  /** In plan order, those not yet revealed included. */
  parts: readonly PartItem[];
  effects: SceneEffects;
  reveals: Reveals;
  fadingSince: FadeTimes;
  isReducedMotion: boolean;
  isShown?: boolean;
  /** How far the user has dragged the stage, or the card that holds it. */
  offset?: Point;
  displayWidth: number;
  penRef: RefObject<Map<string, PenPoint>>;
  onClose(): void;
  /** The rectangle that must take clicks, before `offset`. */
  onHitRectChange(rect: DisplayRect | null): void;
  onInteraction?(phase: InteractionPhase): void;
  /** A shift-press, which drags a free stage. */
  onMoveStart?(event: PointerEvent): void;
}

const displayMargin = 8;
/** A card reaches at least 16 points beyond its stage, and labels may use some of that. */
const cardOverhang = 8;
/** The pen hovers a little right of and above the part that is popping in. */
const penLift = 18;

/** One self-building model with its labels, on a card or free on the screen. */
export function SceneStage(props: SceneStageProps) {
  const { scene, parts, effects, reveals, fadingSince, isReducedMotion, isShown = true, onMoveStart } = props;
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
      if (key !== labelsKey.current) setLabelledParts(anchors);
      labelsKey.current = key;
      report.pen(activePoint);
      if (pill.current) {
        report.hitRect(bounds && hitRectOf(bounds, scene.rect, pill.current.offsetWidth));
        placePill(pill.current, bounds, scene.rect.height);
      }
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
    if (!onMoveStart || !isPrimaryButton(event) || !event.shiftKey) return;
    event.preventDefault();
    event.stopPropagation();
    onMoveStart(event);
  }

  const opacity = isShown && !fadingSince.has(scene.id) ? 1 : 0;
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

function marginsOnCard(labels: string[]): StageMargins {
  const needs = labels.map((label) => estimateLabelWidth(label, true) + labelGap - cardOverhang);
  return { beside: Math.max(0, ...needs), above: 0 };
}

/** Labels stay on their card; those of a free stage only have to stay on the display. */
function labelRoomOf({ scene: { rect, paperId }, offset, displayWidth }: SceneStageProps): LabelRoom {
  const isOnPaper = paperId !== undefined;
  const stageX = rect.x + (offset?.x ?? 0);
  return {
    width: rect.width,
    height: rect.height,
    limits: isOnPaper
      ? { left: -cardOverhang, right: rect.width + cardOverhang }
      : { left: displayMargin - stageX, right: displayWidth - displayMargin - stageX },
    widthOf: (label) => estimateLabelWidth(label, isOnPaper),
  };
}

function placePill({ style }: HTMLElement, bounds: StageBounds | null, stageHeight: number): void {
  style.opacity = bounds ? '1' : '0';
  style.visibility = bounds ? 'inherit' : 'hidden';
  if (!bounds) return;
  const { x, y } = pillPosition(bounds, stageHeight);
  style.transform = `translate(${x}px, ${y}px) translateX(-50%)`;
}

/** What the stage tells the drawing layer, and takes back when it goes. */
function useStageReports({ scene: { id, rect }, offset = { x: 0, y: 0 }, penRef, onHitRectChange }: SceneStageProps) {
  const lastHitRect = useRef('');

  function pen(point: Point | null): void {
    const key = `scene:${id}`;
    if (!point) return void penRef.current.delete(key);
    const x = rect.x + offset.x + point.x + penLift;
    const y = rect.y + offset.y + point.y - penLift;
    penRef.current.set(key, { x, y, atMs: performance.now() });
  }

  function hitRect(hit: DisplayRect | null): void {
    const key = hit ? `${hit.x},${hit.y},${hit.width},${hit.height}` : '';
    if (key !== lastHitRect.current) onHitRectChange(hit);
    lastHitRect.current = key;
  }

  const withdraw = useEffectEvent(() => {
    pen(null);
    hitRect(null);
  });
  useEffect(() => () => withdraw(), []);
  return { pen, hitRect };
}
