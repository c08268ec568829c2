/** Entries that the system lists beside the real devices they stand for. */
const aliasDeviceIds = ['default', 'communications'];

/** Labels stay empty until the microphone permission is granted, so before that there are none. */
export async function listInputDevices(): Promise<MediaDeviceInfo[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(
    ({ kind, deviceId, label }) => kind === 'audioinput' && label && !aliasDeviceIds.includes(deviceId),
  );
}

/** Opens the input of that label, or the system's default when there is none such, with voice processing on. */
export async function openMicrophone(label: string | null): Promise<MediaStream> {
  const deviceId = await findMicrophoneDeviceId(label);
  return navigator.mediaDevices.getUserMedia({
    audio: {
      ...(deviceId && { deviceId: { exact: deviceId } }),
      channelCount: 1,
      echoCancellation: true,
      noiseSuppression: true,
      autoGainControl: true,
    },
  });
}

export function stopTracks(stream: MediaStream | null): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

export function hasEnded(stream: MediaStream): boolean {
  return stream.getAudioTracks()[0]?.readyState === 'ended';
}

/** For a device that goes away, also if it has already. Stopping its tracks later does not count. */
export function whenEnded(stream: MediaStream, onEnded: () => void): void {
  if (hasEnded(stream)) onEnded();
  else stream.getAudioTracks()[0]?.addEventListener('ended', onEnded, { once: true });
}

async function findMicrophoneDeviceId(label: string | null): Promise<string | undefined> {
  if (!label) return undefined;
  return (await listInputDevices()).find((device) => device.label === label)?.deviceId;
}
