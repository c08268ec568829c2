import { vi } from 'vitest';

const samplesPerBlock = 128;

interface Port {
  onmessage: ((event: { data: Float32Array }) => void) | null;
}

class FakeTrack extends EventTarget {
  readyState = 'live';

  constructor(readonly label: string) {
    super();
  }

  stop(): void {
    this.readyState = 'ended';
  }
}

/** Stands in for a page's microphones, system audio and capture graphs. The first label is the default input. */
export function installFakeCaptureDevices(labels: string[]) {
  const tracks: FakeTrack[] = [];
  const ports: Port[] = [];

  function openStream(label: string) {
    const track = new FakeTrack(label);
    tracks.push(track);
    return { getTracks: () => [track], getAudioTracks: () => [track] };
  }
  const getDisplayMedia = vi.fn(async () => openStream('System audio'));
  const getUserMedia = vi.fn(async ({ audio }: { audio: { deviceId?: { exact: string } } }) =>
    openStream(audio.deviceId?.exact ?? `Default - ${labels[0]}`),
  );
  const openTracks = () => tracks.filter(({ readyState }) => readyState === 'live');
  const addModule = vi.fn(async () => {});

  vi.stubGlobal('navigator', {
    mediaDevices: {
      enumerateDevices: async () => labels.map((label) => ({ kind: 'audioinput', deviceId: label, label })),
      getUserMedia,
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
    getUserMedia,
    getDisplayMedia,
    addModule,
    stillOpen: () => openTracks().map(({ label }) => label),
    unplug(label: string): void {
      for (const track of openTracks().filter((each) => each.label === label)) {
        track.stop();
        track.dispatchEvent(new Event('ended'));
      }
    },
    /** Every open graph delivers `blockCount` blocks at `level`. */
    play(level: number, blockCount: number): void {
      for (let block = 0; block < blockCount; block++) {
        for (const port of ports) port.onmessage?.({ data: new Float32Array(samplesPerBlock).fill(level) });
      }
    },
  };
}
