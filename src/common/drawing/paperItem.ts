import type { Point } from '../geometry/point';
import type { PointPair } from './screenMark';

export const paperShapeKinds = [
  'dot',
  'circle',
  'ring',
  'ellipse',
  'disk',
  'glow',
  'rect',
  'curve',
  'polygon',
] as const;
type PaperShapeKind = (typeof paperShapeKinds)[number];

export const nodeShapes = ['box', 'circle', 'pill', 'none'] as const;
export const nodeSizes = ['small', 'normal', 'large'] as const;
export const textAligns = ['left', 'center', 'right'] as const;
export const shapeFills = ['none', 'solid', 'soft', 'hatch'] as const;
export const labelSides = ['auto', 'left', 'right', 'top', 'bottom', 'inside'] as const;
export const highlightStyles = ['circle', 'underline', 'box'] as const;

/** In card units. */
export const usualHatchGap = 6;

/** The id of another item of the same card, or a point. */
export type PaperArrowEnd = string | PointPair;

export interface PaperNode extends Point {
  kind: 'node';
  label: string;
  icon?: string;
  shape: (typeof nodeShapes)[number];
  color?: string;
  size: (typeof nodeSizes)[number];
}

export interface PaperArrow {
  kind: 'arrow';
  from: PaperArrowEnd;
  to: PaperArrowEnd;
  label?: string;
  color?: string;
  dashed: boolean;
  /** How far it bows, as a share of its length, from -1 to 1. */
  bend: number;
  double: boolean;
  /** Small things that travel along it. */
  tokens?: { count: number; icon: string };
}

export interface PaperText extends Point {
  kind: 'text';
  text: string;
  size: number;
  color?: string;
  align: (typeof textAligns)[number];
  bold: boolean;
  maxWidth?: number;
}

export interface PaperList extends Point {
  kind: 'list';
  items: string[];
  numbered: boolean;
  size: number;
  /** Longer entries wrap. */
  maxWidth?: number;
  color?: string;
}

interface PaperMath extends Point {
  kind: 'math';
  expr: string;
  size: number;
  color?: string;
}

export interface PaperShape extends Point {
  kind: 'shape';
  shape: PaperShapeKind;
  /** Half its width and half its height. */
  rx: number;
  ry: number;
  /** In degrees. */
  rotation: number;
  points?: PointPair[];
  fill: (typeof shapeFills)[number];
  /** Set where the usual gap would take too many lines. */
  hatchGap?: number;
  color?: string;
  label?: string;
  labelSide: (typeof labelSides)[number];
  /** An arrowhead at the end of a curve. */
  arrow: boolean;
}

export interface PaperHighlight {
  kind: 'highlight';
  target: string;
  color?: string;
  style: (typeof highlightStyles)[number];
}

interface PaperCrossOut {
  kind: 'crossOut';
  target: string;
}

export interface PaperDivider {
  kind: 'divider';
  x1: number;
  y1: number;
  x2: number;
  y2: number;
}

/** Something written or sketched on a paper card, in the card's own units. */
export type PaperItem =
  | PaperNode
  | PaperArrow
  | PaperText
  | PaperList
  | PaperMath
  | PaperShape
  | PaperHighlight
  | PaperCrossOut
  | PaperDivider;
