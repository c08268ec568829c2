import { vi } from 'vitest';

const samplesPerBlock = 128;

interface Port {
  onmessage: ((event: { data: Float32Array }) => void) | null;
}

/** Stands in for a page's microphones, system audio and capture graphs. The first label is the default input. */
export function installFakeCaptureDevices(labels: string[]) {
  const tracks: { label: string; isOpen: boolean }[] = [];
  const ports: Port[] = [];

  function openStream(label: string) {
    const track = { label, isOpen: true, stop: () => Object.assign(track, { isOpen: false }), addEventListener() {} };
    tracks.push(track);
    return { getTracks: () => [track], getAudioTracks: () => [track] };
  }
  const getDisplayMedia = vi.fn(async () => openStream('System audio'));
  const addModule = vi.fn(async () => {});

  vi.stubGlobal('navigator', {
    mediaDevices: {
      enumerateDevices: async () => labels.map((label) => ({ kind: 'audioinput', deviceId: label, label })),
      getUserMedia: async ({ audio }: { audio: { deviceId?: { exact: string } } }) =>
        openStream(audio.deviceId?.exact ?? `Default - ${labels[0]}`),
      getDisplayMedia,
    },
  });
  vi.stubGlobal(
    'AudioContext',
    class {
      audioWorklet = { addModule };
      resume = async () => {};
      close = async () => {};
      createMediaStreamSource = () => ({ connect() {}, disconnect() {} });
    },
  );
  vi.stubGlobal(
    'AudioWorkletNode',
    class {
      port: Port = { onmessage: null };
      constructor() {
        ports.push(this.port);
      }
    },
  );

  return {
    openStream,
    getDisplayMedia,
    addModule,
    stillOpen: () => tracks.filter(({ isOpen }) => isOpen).map(({ label }) => label),
    /** Every open graph delivers `blockCount` blocks at `level`. */
    play(level: number, blockCount: number): void {
      for (let block = 0; block < blockCount; block++) {
        for (const port of ports) port.onmessage?.({ data: new Float32Array(samplesPerBlock).fill(level) });
      }
    },
  };
}
