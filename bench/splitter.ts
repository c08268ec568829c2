/*
 * Times how long the stream takes to digest a program that arrives in small pieces of JSON. Every
 * push hands over the whole text so far, so work that grew with its length would show in the
 * slowest pushes.
 */
import { median, percentile, reportFigures } from '@dev/harness/figures';
import { piecesOf } from '@dev/testing/cuts';
import { DrawProgramStream } from '@main/brain/drawProgram/drawProgramStream';

const programLength = 40_000;
const pieceLength = 20;

const beat = `say('the "cold" air sinks, and the warm air rises.')
for (let i = 0; i < 4; i++) card.shape('rect', { x: 120 + i * 60, y: 300 / (i + 1), label: \`cell \${i}\` }) // a row
`;
const beatCount = Math.floor(programLength / beat.length);
/**
 * The padding is only spaces: it fills up the length without adding a line to be said.
 */
const program = beat.repeat(beatCount).padEnd(programLength);

let saidCount = 0;
const stream = new DrawProgramStream({ onSay: () => saidCount++, onBeat: () => {} });
const durationsMs: number[] = [];
let partialJSON = '';
for (const piece of piecesOf(JSON.stringify({ program }), pieceLength)) {
  partialJSON += piece;
  const startedAt = performance.now();
  stream.push(partialJSON);
  durationsMs.push(performance.now() - startedAt);
}
// Quick pushes would mean nothing if beats had been missed.
if (saidCount !== beatCount) throw new Error(`${saidCount} of ${beatCount} lines were said.`);

reportFigures({
  'splitter.medianMs': median(durationsMs),
  'splitter.p99Ms': { measured: percentile(durationsMs, 0.99), atMost: 4 },
});
