/*
 * Builds a double helix from two tubes and a ladder of two-coloured rungs, all under one root. The
 * number of pairs sets the default height and twist, and both strands share one helix description
 * half a turn apart, so rungs computed from the same descriptions end on the strands. The parts
 * are labelled and returned as members of the root.
 */
import { colorOr, countWithin, numberOr, numberWithin, type Options, optionsOf } from '../../arguments';
import { times } from '../../arithmetic';
import { type SceneBuilder, withMembers } from '../sceneBuilder';
import { type Helix, helixPoint, helixPoints } from '../vectors';
import { kitRoot, labelParts } from './kit';

/** The first letter of each pair; the sequence repeats. */
const sequence = 'AGTCGACT';
const partners: Record<string, string> = { A: 'T', T: 'A', G: 'C', C: 'G' };
const baseColors: Record<string, string> = { A: '#3fae5a', T: '#e5484d', G: '#f6c33c', C: '#3b7ff0' };
const strandOverhang = 0.02;

export function dna(scene: SceneBuilder, options: Options) {
  const parent = kitRoot(scene, options);
  if (!parent) return null;
  const pairs = countWithin(options.basePairs ?? options.pairs, 12, 2, 40);
  // One turn for ten pairs by default, so 12 pairs make 1.2 turns.
  const turns = numberWithin(options.turns, pairs / 10, 0.25, 6);
  const radius = numberOr(options.radius, 0.55);
  const first: Helix = { radius, height: numberOr(options.height, 0.27 * pairs), turns, phase: 0 };
  const second: Helix = { ...first, phase: 180 };
  const colors = optionsOf(options.colors);
  // Backbone colours come either as an array or as two separate fields.
  const backbone = Array.isArray(colors.backbone) ? colors.backbone : [colors.strand1, colors.strand2];

  const strand = (helix: Helix, color: string) =>
    scene.tube(helixPoints(helix, Math.round(44 * turns) + 8, strandOverhang), {
      parent,
      color,
      radius: numberOr(options.thickness, 0.075),
      material: options.material ?? 'glossy',
    });
  const strands = [strand(first, colorOr(backbone[0], '#4f7cff')), strand(second, colorOr(backbone[1], '#ff8a3d'))];

  const baseLook = (letter = '') => ({
    parent,
    radius: 0.05,
    color: colorOr(colors[letter], baseColors[letter] ?? ''),
  });
  const rungs = times(pairs, (pair) => {
    // The half step centres the pairs in equal slots and keeps rungs off the very ends: the first
    // of 12 sits at about 0.04.
    const t = (pair + 0.5) / pairs;
    const letter = sequence.charAt(pair % sequence.length);
    // A rung is two rods meeting on the axis, so that each half can have the colour of its own
    // base.
    const middle = [0, t * first.height, 0];
    return [
      scene.rod(helixPoint(first, t), middle, baseLook(letter)),
      scene.rod(middle, helixPoint(second, t), baseLook(partners[letter])),
    ];
  }).flat();

  // `rungs` holds two rods for each pair, hence the doubled index: with 12 pairs it is 12, the
  // first half of a pair near the middle.
  labelParts(scene, options, [
    [strands, 'sugar-phosphate backbone'],
    [rungs[2 * Math.floor(pairs / 2)], 'base pair'],
  ]);
  return withMembers(parent, { strands, rungs });
}
