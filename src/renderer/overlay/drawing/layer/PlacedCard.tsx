import { useState } from 'react';
import { PaperCard } from '../paper/PaperCard';
import { DragGroup } from './DragGroup';
import type { CardGroup } from './drawingGroups';
import type { LayerContext } from './layerContext';
import { PlacedPills } from './PlacedPills';
import { PlacedStage } from './PlacedStage';

/** A card with the models that stand on it and the questions under it. */
export function PlacedCard({ group, layer }: { group: CardGroup; layer: LayerContext }) {
  const { paper, items, effects, stages, followups } = group;
  const reveal = layer.reveals.get(paper.id);
  const [growth, setGrowth] = useState(0);

  function grow(extraHeight: number) {
    layer.arrangement.setGrowth(paper.id, extraHeight);
    setGrowth(extraHeight);
  }

  return (
    <DragGroup id={paper.id} layer={layer}>
      {(offset, startDrag) => (
        <>
          {reveal && (
            <PaperCard
              paper={paper}
              reveal={reveal}
              items={items}
              effects={effects}
              reveals={layer.reveals}
              fadingSince={layer.fadingSince}
              isReducedMotion={layer.isReducedMotion}
              penRef={layer.penRef}
              offset={offset}
              onClose={() => layer.close(paper.id)}
              onMoveStart={startDrag}
              onGrow={grow}
            />
          )}
          {stages.map((stage) => (
            <PlacedStage key={stage.scene.id} group={stage} layer={layer} offset={offset} />
          ))}
          {followups.map((set) => (
            <PlacedPills key={set.id} set={set} layer={layer} shiftDown={growth} />
          ))}
        </>
      )}
    </DragGroup>
  );
}
