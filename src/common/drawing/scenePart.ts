export type Vector3 = [x: number, y: number, z: number];

export const scenePartShapes = [
  'group',
  'box',
  'roundedBox',
  'cylinder',
  'sphere',
  'capsule',
  'torus',
  'cone',
  'wedge',
  'ring',
  'disk',
  'plane',
  'tube',
  'lathe',
  'extrude',
  'text',
] as const;
export type ScenePartShape = (typeof scenePartShapes)[number];

export const sceneMaterials = [
  'matte',
  'glossy',
  'paint',
  'plastic',
  'wood',
  'metal',
  'steel',
  'chrome',
  'gold',
  'copper',
  'glass',
  'glow',
  'rubber',
  'guide',
] as const;
export type SceneMaterial = (typeof sceneMaterials)[number];

/** One piece of a 3-D model, in scene units and degrees. */
export interface ScenePart {
  shape: ScenePartShape;
  /** Up to four measures, whose meaning depends on the shape. */
  size: number[];
  position: Vector3;
  rotation: Vector3;
  /** The two points that the part spans. */
  ends?: [Vector3, Vector3];
  color: string;
  material: SceneMaterial;
  parent?: string;
  /** A path, a profile or an outline; each point has up to three coordinates. */
  points?: number[][];
  radius?: number;
  closed?: boolean;
  depth?: number;
  arc?: number;
  text?: string;
  label?: string;
}

/** Speeds are in turns a second, periods in seconds, phases in periods; axes have length 1. */
export interface PartMotion {
  spin?: { axis: Vector3; speed: number };
  orbit?: { center: Vector3; axis: Vector3; speed: number };
  oscillate?: { axis: Vector3; amount: number; period: number; phase: number };
  /** Its amount is an angle in radians. */
  swing?: { axis: Vector3; amount: number; period: number; phase: number };
  pulse?: { amount: number; period: number };
  bob?: { amount: number; period: number };
  crankSlider?: {
    crank: string;
    rod: string;
    piston: string;
    radius: number;
    length: number;
    speed: number;
    phase: number;
    pivot: Vector3;
  };
}
