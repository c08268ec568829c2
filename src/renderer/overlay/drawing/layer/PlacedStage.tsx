import type { Point } from '@common/geometry/point';
import { type PointerEvent, useMemo } from 'react';
import type { InteractionPhase } from '../../scene/sceneCamera';
import { type StageGroup, sceneEffectsOf } from './drawingGroups';
import type { LayerContext } from './layerContext';
import { useSceneStage } from './stageModule';

interface PlacedStageProps {
  group: StageGroup;
  layer: LayerContext;
  offset: Point;
  onMoveStart?(press: PointerEvent): void;
}

/** Mounted as soon as its scene is planned, so that the GPU is ready when the voice gets there. */
export function PlacedStage({ group: { scene, parts, changes }, layer, offset, onMoveStart }: PlacedStageProps) {
  const { id } = scene;
  const { arrangement, reveals } = layer;
  const SceneStage = useSceneStage();
  const effects = useMemo(() => sceneEffectsOf(changes, reveals), [changes, reveals]);

  function noteTurn(phase: InteractionPhase) {
    if (phase === 'start') return arrangement.startTurn(id);
    arrangement.endTurn(id);
    layer.reportMove(id);
  }

  if (!SceneStage) return null;
  return (
    <SceneStage
      scene={scene}
      parts={parts}
      effects={effects}
      reveals={reveals}
      fadingSince={layer.fadingSince}
      isReducedMotion={layer.isReducedMotion}
      isShown={reveals.has(id)}
      offset={offset}
      displayWidth={layer.displaySize.width}
      penRef={layer.penRef}
      onClose={() => layer.close(id)}
      onHitRectChange={(rect) => arrangement.setStageHitRect(id, rect)}
      onInteraction={noteTurn}
      onMoveStart={onMoveStart}
    />
  );
}
