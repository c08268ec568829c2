import { drawingExamples } from '@main/brain/prompts/drawingExamples';
import { drawingScreen } from '../underTest/drawingStudio';

export interface ReferenceProgram {
  name: string;
  program: string;
  /** What an earlier turn drew for it to build on. */
  earlier?: string;
}

/** A screen with as full a map as the brain is ever given. */
export const crowdedScreen = drawingScreen(1440, 900, {
  freeRegion: { x: 820, y: 160, width: 580, height: 560 },
  items: Array.from({ length: 220 }, (_, index) => ({
    id: index + 1,
    text: `item number ${index + 1}`,
    x: 20 + 100 * (index % 8),
    y: 40 + 30 * Math.floor(index / 8),
    w: 90,
    h: 22,
  })),
});

const situations: Record<string, string | undefined> = {
  'where would a cache go?': `const p = paper({ title: 'a web request' });
    p.arrow(p.node(250, 330, 'browser'), p.node(560, 330, 'server'), { label: 'request' });`,
  'make it red and give it an antenna': drawingExamples.find(({ question }) => question.endsWith('robot'))?.program,
};

/** Each at its largest. */
const kitCalls = [
  's.dna({ basePairs: 40, turns: 6 })',
  's.gears([48, 48, 48, 48, 48, 48])',
  "s.molecule('benzene')",
  's.orbit(s.sphere(0.4), s.sphere(0.1), { radius: 2, tilt: 10 })',
  's.spring({ coils: 40 })',
  "s.lattice('bcc', 5)",
  's.galaxy({ arms: 6, stars: 320 })',
  's.wheel({ spokes: 16, spin: true })',
  's.blackHole()',
  's.piston()',
  's.flame()',
  's.rocket({ stages: 4, fins: 8, engines: 9 })',
];

export const kitPrograms: ReferenceProgram[] = kitCalls.map((call) => ({
  name: call,
  program: `const s = scene3d();\nsay('here it is.');\n${call};`,
}));

/** The examples that the brain learns from, and every kit: all must run cleanly and well within the time limit. */
export const referencePrograms: ReferenceProgram[] = [
  ...drawingExamples.map(({ question, program }) => ({ name: question, program, earlier: situations[question] })),
  ...kitPrograms,
];
