import { secondMs } from '@common/durations';

const clusterId = Buffer.from([0x1f, 0x43, 0xb6, 0x75]);
const clusterTimeId = 0xe7;
const blockId = 0xa3;
/** The number of its track, its time within the cluster, and its flags. */
const blockHeadBytes = 4;
const maximumTimeBytes = 6;

export interface WholeSound {
  /** Where the last whole block ends; 0 when there is none. */
  byteLength: number;
  durationSeconds: number;
}

/**
 * Measures a WebM file that the recorder never finished: it states no length, and may stop anywhere. Its sound lies in
 * clusters of blocks, each with a time in milliseconds. Reading goes on at the next cluster after any damage.
 */
export function measureWholeSound(webm: Buffer): WholeSound {
  let byteLength = 0;
  let lastTimeMs = 0;
  for (let cluster = webm.indexOf(clusterId); cluster !== -1; ) {
    let end = cluster + clusterId.length;
    for (const block of blocksOf(webm, end)) {
      end = byteLength = block.end;
      lastTimeMs = block.timeMs;
    }
    cluster = webm.indexOf(clusterId, end);
  }
  return { byteLength, durationSeconds: lastTimeMs / secondMs };
}

/** A cluster that is written live does not know its size, so it ends where something else begins. */
function* blocksOf(webm: Buffer, clusterSizeAt: number): Generator<{ timeMs: number; end: number }> {
  const time = readElement(webm, readSize(webm, clusterSizeAt)?.end ?? webm.length, clusterTimeId);
  if (!time || time.content.length > maximumTimeBytes) return;
  const clusterTimeMs = time.content.reduce(appendByte, 0);

  let block = readElement(webm, time.end, blockId);
  while (block && block.content.length >= blockHeadBytes) {
    yield { timeMs: clusterTimeMs + block.content.readInt16BE(1), end: block.end };
    block = readElement(webm, block.end, blockId);
  }
}

/** Null unless an element with this id stands there, whole. */
function readElement(webm: Buffer, at: number, id: number): { content: Buffer; end: number } | null {
  const size = webm[at] === id ? readSize(webm, at + 1) : null;
  if (!size) return null;
  const end = size.end + size.value;
  return end <= webm.length ? { content: webm.subarray(size.end, end), end } : null;
}

/** The first set bit of a size tells how many bytes it takes, and is no part of its value. */
function readSize(webm: Buffer, at: number): { value: number; end: number } | null {
  const first = webm[at];
  if (!first) return null;
  const width = Math.clz32(first) - 23;
  const end = at + width;
  return { value: webm.subarray(at + 1, end).reduce(appendByte, first & (0xff >> width)), end };
}

function appendByte(value: number, byte: number): number {
  return value * 256 + byte;
}
