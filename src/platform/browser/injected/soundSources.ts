/*
 * Replaces the page's microphone and display capture with streams that `playSound` can feed. Each
 * stream is a line: a destination node in one shared audio context, carrying looped noise or
 * silence until a sound is mixed in. `openLines` remembers the lines by source, and `play` reaches
 * those whose tracks the page has begun to read. The desktop decides for each request whether the
 * microphone is simulated and whether a display may be captured.
 */
import type { SoundSource } from '../pageProtocol';

/** Far below speech, but not the digital silence of a dead microphone. */
const roomNoiseLevel = 0.004;

let sharedContext: AudioContext | null = null;
const openLines: Record<SoundSource, MediaStreamAudioDestinationNode[]> = { microphone: [], system: [] };

const isLive = (line: MediaStreamAudioDestinationNode) =>
  line.stream.getAudioTracks().some(({ readyState }) => readyState === 'live');

/** A page opens a line some time before it reads it, and what is played in between would be lost. */
const tracksBeingRead = new WeakSet<MediaStreamTrack>();
const isBeingRead = (line: MediaStreamAudioDestinationNode) =>
  isLive(line) && line.stream.getAudioTracks().some((track) => tracksBeingRead.has(track));

function noticeReaders(): void {
  const { createMediaStreamSource } = AudioContext.prototype;
  // Wraps the prototype's method, so contexts that the page creates later are covered too. The
  // real method runs with the caller's own `this`.
  AudioContext.prototype.createMediaStreamSource = function (stream) {
    for (const track of stream.getAudioTracks()) tracksBeingRead.add(track);
    return createMediaStreamSource.call(this, stream);
  };
}

function openLine(source: SoundSource): MediaStreamAudioDestinationNode {
  sharedContext ??= new AudioContext();
  const line = sharedContext.createMediaStreamDestination();
  const level = source === 'microphone' ? roomNoiseLevel : 0;
  // One second of mono sound, since its length in samples equals the sample rate. Samples lie
  // between -0.004 and 0.004 for the microphone, and are all zero for system sound.
  const buffer = sharedContext.createBuffer(1, sharedContext.sampleRate, sharedContext.sampleRate);
  buffer.copyToChannel(
    Float32Array.from({ length: buffer.length }, () => (Math.random() * 2 - 1) * level),
    0,
  );
  const noise = new AudioBufferSourceNode(sharedContext, { buffer, loop: true });
  noise.connect(line);
  noise.start();
  // Lines whose tracks have ended are dropped here, whenever another one opens for the same
  // source.
  openLines[source] = [...openLines[source].filter(isLive), line];
  return line;
}

async function play(source: SoundSource, file: Uint8Array): Promise<boolean> {
  // False tells the caller that nobody was reading and nothing was played. Otherwise the promise
  // resolves only once the sound has ended.
  const lines = openLines[source].filter(isBeingRead);
  if (!sharedContext || lines.length === 0) return false;
  // Decoding detaches the buffer it is given, so it gets a copy that holds exactly the file's
  // bytes.
  const buffer = await sharedContext.decodeAudioData(file.slice().buffer);
  const sound = new AudioBufferSourceNode(sharedContext, { buffer });
  for (const line of lines) sound.connect(line);
  sound.start();
  await new Promise((resolve) => sound.addEventListener('ended', resolve));
  return true;
}

/** The device's name and settings stay; what it hears is whatever `playSound` plays. */
function simulateMicrophone(real: MediaStream): MediaStream {
  const { stream } = openLine('microphone');
  for (const device of real.getAudioTracks()) {
    const settings = device.getSettings();
    for (const track of stream.getAudioTracks()) {
      Object.defineProperties(track, { label: { value: device.label }, getSettings: { value: () => settings } });
    }
    // The real device is needed only for its label and settings, which have been read by now.
    device.stop();
  }
  return stream;
}

export function installSoundSources(): void {
  globalThis.playSound = play;
  const devices = navigator.mediaDevices;
  // Browsers leave `mediaDevices` out of insecure contexts. `playSound` exists even then, and
  // returns false as no line can open.
  if (!devices) return;
  noticeReaders();

  const getUserMedia = devices.getUserMedia.bind(devices);
  devices.getUserMedia = async (constraints) => {
    const stream = await getUserMedia(constraints);
    return (await tellDesktop({ type: 'isMicrophoneSimulated' })) ? simulateMicrophone(stream) : stream;
  };

  devices.getDisplayMedia = async (options) => {
    const grant = await tellDesktop({ type: 'captureDisplay', isAudioRequested: Boolean(options?.audio) });
    if (!grant) throw new DOMException('Permission denied', 'NotAllowedError');
    // The picture is a blank canvas; only the sound of a captured display is simulated, and only
    // if the grant includes it.
    const video = document.createElement('canvas').captureStream().getTracks();
    return new MediaStream([...video, ...(grant === 'withSound' ? openLine('system').stream.getTracks() : [])]);
  };
}
