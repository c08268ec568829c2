/*
 * Builds complete drawing items from little more than their ids. Items refer to each other by id
 * alone, and nothing here checks that the paper, scene or parent named was ever made, so a test
 * must supply those itself.
 */
import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';
import type { PaperItem } from '@common/drawing/paperItem';
import type { ScreenMark } from '@common/drawing/screenMark';

/**
 * One object shared by papers and scenes, so it must not be changed in place.
 */
const rect = { x: 100, y: 100, width: 500, height: 300 };

/** Drawing items as the director would send them, with all but what a test cares for filled in. */
export const planned = {
  mark: (id: string, mark: ScreenMark, dashed = false): DrawingItemOf<'mark'> => {
    return { type: 'mark', id, mark, tone: 'dark', dashed };
  },
  // The paper's own 1000 by 600 units have the same 5:3 shape as `rect`.
  paper: (id: string): DrawingItem => ({ type: 'paper', id, rect, size: [1000, 600], title: '' }),
  node: (id: string, paperId: string) =>
    onPaper(id, paperId, { kind: 'node', x: 0, y: 0, label: id, shape: 'box', size: 'normal' }),
  arrow: (id: string, paperId: string) =>
    onPaper(id, paperId, { kind: 'arrow', from: [0, 0], to: [90, 0], dashed: false, bend: 0, double: false }),
  scene: (id: string, paperId?: string): DrawingItem => ({ type: 'scene', id, rect, paperId }),
  part: (id: string, sceneId: string, parent?: string): DrawingItem => ({
    type: 'part',
    id,
    sceneId,
    part: {
      shape: 'box',
      size: [1],
      position: [0, 0, 0],
      rotation: [0, 0, 0],
      color: 'red',
      material: 'matte',
      parent,
    },
  }),
  followups: (id: string, paperId?: string): DrawingItem => {
    // `rect` ends at y 400, so the questions sit 20 below it.
    return { type: 'followups', id, paperId, questions: ['why?'], rect: { ...rect, y: 420, height: 40 } };
  },
};

function onPaper(id: string, paperId: string, item: PaperItem): DrawingItem {
  return { type: 'paperItem', id, paperId, group: '', item };
}
