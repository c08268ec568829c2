/*
 * Sorts the flat map of planned items into the trees that get drawn, and picks out of a stage's
 * changes those already revealed. Grouping looks only at the plan: children find their parent by
 * paperId or sceneId, and changes find theirs by target. Reveals come in afterwards, through
 * sceneEffectsOf, so a new reveal alone does not alter the groups.
 */
import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';
import type { SceneEffects } from '../../scene/sceneEffects';
import { isWordMark } from '../marks/markGeometry';
import type { Reveals } from '../timeline';

export interface StageGroup {
  scene: DrawingItemOf<'scene'>;
  parts: DrawingItemOf<'part'>[];
  changes: DrawingItemOf<'move' | 'animate' | 'recolor' | 'label'>[];
}

/** A card and all that moves with it. */
export interface CardGroup {
  paper: DrawingItemOf<'paper'>;
  items: DrawingItemOf<'paperItem'>[];
  effects: DrawingItemOf<'move' | 'recolor'>[];
  stages: StageGroup[];
  followups: DrawingItemOf<'followups'>[];
}

/** What draws where. Every list is in plan order and holds what is not yet revealed too. */
export interface DrawingGroups {
  marks: DrawingItemOf<'mark'>[];
  inkMarks: DrawingItemOf<'mark'>[];
  cards: CardGroup[];
  freeStages: StageGroup[];
  freeFollowups: DrawingItemOf<'followups'>[];
}

export function groupDrawings(items: ReadonlyMap<string, DrawingItem>): DrawingGroups {
  const all = <Type extends DrawingItem['type']>(...types: Type[]) =>
    [...items.values()].filter((item): item is DrawingItemOf<Type> => types.some((type) => type === item.type));
  // A card that is no longer in the map counts as none, so its models and pills stay on as free
  // ones.
  const isFree = ({ paperId }: { paperId?: string }) => !paperId || !items.has(paperId);

  // Built once, then shared out between the cards and the free list.
  const stages = all('scene').map((scene): StageGroup => {
    const parts = all('part').filter(({ sceneId }) => sceneId === scene.id);
    // Asking for the four types in one call keeps their changes in plan order among each other.
    return { scene, parts, changes: aimedAt(parts, all('move', 'animate', 'recolor', 'label')) };
  });
  const cards = all('paper').map((paper): CardGroup => {
    const isOnCard = ({ paperId }: { paperId?: string }) => paperId === paper.id;
    const cardItems = all('paperItem').filter(isOnCard);
    return {
      paper,
      items: cardItems,
      effects: aimedAt(cardItems, all('move', 'recolor')),
      stages: stages.filter(({ scene }) => isOnCard(scene)),
      followups: all('followups').filter(isOnCard),
    };
  });
  const marks = all('mark');
  return {
    marks,
    inkMarks: marks.filter(({ mark }) => !isWordMark(mark)),
    cards,
    freeStages: stages.filter(({ scene }) => isFree(scene)),
    freeFollowups: all('followups').filter(isFree),
  };
}

/**
 * A change aimed at an id outside the targets is left out, so no targets give an empty list.
 */
function aimedAt<Change extends { target: string }>(targets: readonly { id: string }[], changes: Change[]): Change[] {
  const ids = new Set(targets.map(({ id }) => id));
  return changes.filter(({ target }) => ids.has(target));
}

/** The changes that the voice has reached, each with the moment from which it holds. */
export function sceneEffectsOf(changes: StageGroup['changes'], reveals: Reveals): SceneEffects {
  // The empty array makes flatMap drop a change without a reveal; the others take on their
  // reveal's startMs.
  const revealed = changes.flatMap((change) => {
    const reveal = reveals.get(change.id);
    return reveal ? { ...change, startMs: reveal.startMs } : [];
  });
  return {
    moves: revealed.filter((change) => change.type === 'move'),
    motions: revealed.filter((change) => change.type === 'animate'),
    recolors: revealed.filter((change) => change.type === 'recolor'),
    labels: revealed.filter((change) => change.type === 'label'),
  };
}
