import type { StageMargins } from '../sceneCamera';
import { type LabelRoom, labelGap } from './labelLayout';
import type { SceneStageProps } from './sceneStageProps';

const displayMargin = 8;
/** A card reaches at least 16 points beyond its stage, and labels may use some of that. */
const cardOverhang = 8;

function estimateLabelWidth(label: string, isOnPaper: boolean): number {
  return isOnPaper ? 9.2 * label.length + 8 : 7 * label.length + 28;
}

/** A model on a card stands back far enough for its labels to fit beside it. */
export function marginsOnCard(labels: string[]): StageMargins {
  const needs = labels.map((label) => estimateLabelWidth(label, true) + labelGap - cardOverhang);
  return { beside: Math.max(0, ...needs), above: 0 };
}

/** Labels stay on their card; those of a free stage only have to stay on the display. */
export function labelRoomOf({ scene: { rect, paperId }, offset, displayWidth }: SceneStageProps): LabelRoom {
  const isOnPaper = paperId !== undefined;
  const stageX = rect.x + offset.x;
  return {
    width: rect.width,
    height: rect.height,
    limits: isOnPaper
      ? { left: -cardOverhang, right: rect.width + cardOverhang }
      : { left: displayMargin - stageX, right: displayWidth - displayMargin - stageX },
    widthOf: (label) => estimateLabelWidth(label, isOnPaper),
  };
}
