import { piecesOf } from '@dev/testing/cuts';
import { DrawProgramStream } from '@main/brain/drawProgram/drawProgramStream';

const programLength = 40_000;
const pieceLength = 20;
const budgetP99Ms = 4;

const beat = `say('the "cold" air sinks, and the warm air rises.')
for (let i = 0; i < 4; i++) card.shape('rect', { x: 120 + i * 60, y: 300 / (i + 1), label: \`cell \${i}\` }) // a row
`;
const beatCount = Math.floor(programLength / beat.length);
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
if (saidCount !== beatCount) throw new Error(`${saidCount} of ${beatCount} lines were said.`);

durationsMs.sort((first, second) => first - second);
const percentile = (share: number) => Number(durationsMs[Math.floor(durationsMs.length * share)]?.toFixed(2));
console.table({ 'splitter.p50Ms': percentile(0.5), 'splitter.p99Ms': percentile(0.99) });
if (percentile(0.99) > budgetP99Ms) throw new Error(`splitter.p99Ms is over its budget of ${budgetP99Ms}.`);
