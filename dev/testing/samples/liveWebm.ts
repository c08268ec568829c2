const blockMs = 100;
const clusterMs = 30_000;
const unknownSize = [0x01, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff];
const soundBytes = 200;

/** The bytes that each block of a `liveWebm` takes. */
export const webmBlockBytes = 7 + soundBytes;

/** Laid out as a recorder that is still running writes it. Its last block stands at `seconds`. */
export function liveWebm(seconds: number): Buffer {
  const bytes = [0x1a, 0x45, 0xdf, 0xa3, 0x80, 0x18, 0x53, 0x80, 0x67, ...unknownSize];
  for (let timeMs = 0; timeMs <= seconds * 1000; timeMs += blockMs) {
    const inClusterMs = timeMs % clusterMs;
    if (inClusterMs === 0) bytes.push(0x1f, 0x43, 0xb6, 0x75, ...unknownSize, 0xe7, 0x83, ...bigEndian(timeMs, 3));
    bytes.push(0xa3, 0x40, 4 + soundBytes, 0x81, ...bigEndian(inClusterMs, 2), 0x80, ...Buffer.alloc(soundBytes, 0xa3));
  }
  return Buffer.from(bytes);
}

function bigEndian(value: number, byteCount: number): Buffer {
  const bytes = Buffer.alloc(byteCount);
  bytes.writeUIntBE(value, 0, byteCount);
  return bytes;
}
