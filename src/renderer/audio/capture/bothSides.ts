import { openMicrophone, stopTracks } from '@renderer/shared/audio/microphones';

const systemAudioTimeoutMs = 8000;
/** System audio comes only with a screen capture, so the picture is as small as it can be. */
const carrierVideo = { frameRate: 1, width: 64, height: 64 };

/** The user, and the other people in the call when the system lets them be heard. */
export interface BothSides {
  micStream: MediaStream;
  systemStream: MediaStream | null;
}

/** Only the microphone can make this fail. `activity` names the caller in warnings. */
export async function openBothSides(microphoneLabel: string | null, activity: string): Promise<BothSides> {
  const micStream = await openMicrophone(microphoneLabel);
  const systemStream = await openSystemAudio(activity);
  warnWhenEnded(micStream, `⚠️ ${activity}: microphone ended`);
  warnWhenEnded(systemStream, `⚠️ ${activity}: system audio ended`);
  return { micStream, systemStream };
}

export function releaseBothSides({ micStream, systemStream }: BothSides): void {
  stopTracks(micStream);
  stopTracks(systemStream);
}

async function openSystemAudio(activity: string): Promise<MediaStream | null> {
  try {
    const stream = await captureDisplayInTime();
    if (stream.getAudioTracks().length > 0) return stream;
    console.warn(`⚠️ ${activity}: no system audio track; using the mic only`);
    stopTracks(stream);
  } catch (error) {
    console.warn(`⚠️ ${activity}: system audio unavailable; using the mic only: ${error}`);
  }
  return null;
}

function captureDisplayInTime(): Promise<MediaStream> {
  return new Promise((resolve, reject) => {
    const capture = navigator.mediaDevices.getDisplayMedia({ audio: true, video: carrierVideo });
    const timer = setTimeout(() => {
      reject(new Error('timed out'));
      capture.then(stopTracks, reject);
    }, systemAudioTimeoutMs);
    capture.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

function warnWhenEnded(stream: MediaStream | null, warning: string): void {
  stream?.getAudioTracks()[0]?.addEventListener('ended', () => console.warn(warning));
}
