/*
 * Simulates unplugged capture devices by wrapping the audio page's media calls. `of` installs the
 * wrappers, which note each audio track in a `deviceTap` on the window, and `unplug` later ends
 * the noted tracks from there. The window carries that state because every `evaluate` runs on its
 * own in the page and shares no variables with this process.
 */
import type { SoundSource } from '@platform/browser/pageProtocol';
import type { Frame } from 'playwright-core';
import type { RunningPavu } from './runningPavu';

interface DeviceTap {
  tracks: Record<SoundSource, MediaStreamTrack[]>;
  hasMicrophone: boolean;
}

/** Runs in the audio page. */
function tapDevices(): void {
  const tap: DeviceTap = { tracks: { microphone: [], system: [] }, hasMicrophone: true };
  Reflect.set(window, 'deviceTap', tap);
  const devices = navigator.mediaDevices;
  // Taken off their object, these lose their `this`, hence the `call(devices, …)` below.
  const { getUserMedia, getDisplayMedia } = devices;
  const note = (source: SoundSource) => (stream: MediaStream) => {
    tap.tracks[source].push(...stream.getAudioTracks());
    return stream;
  };
  devices.getUserMedia = async (constraints) => {
    // The same error name that a browser gives when no device fits.
    if (!tap.hasMicrophone) throw new DOMException('Requested device not found', 'NotFoundError');
    return getUserMedia.call(devices, constraints).then(note('microphone'));
  };
  devices.getDisplayMedia = (options) => getDisplayMedia.call(devices, options).then(note('system'));
}

/** Takes devices away from the audio page; it knows those that were opened after `of`. */
export class CaptureDevices {
  private constructor(private readonly audioPage: Frame) {}

  static async of(pavu: RunningPavu): Promise<CaptureDevices> {
    const audioPage = await pavu.frame('audio');
    await audioPage.evaluate(tapDevices);
    return new CaptureDevices(audioPage);
  }

  /** Ends the open tracks of that source. After the last microphone, no other can be opened. */
  unplug(source: SoundSource, { isLastMicrophone = false } = {}): Promise<void> {
    return this.audioPage.evaluate(
      ({ source, isLastMicrophone }) => {
        const tap: DeviceTap = Reflect.get(window, 'deviceTap');
        if (isLastMicrophone) tap.hasMicrophone = false;
        // `splice(0)` empties the list while handing over its tracks, so a second unplug does not
        // end them again.
        for (const track of tap.tracks[source].splice(0)) {
          track.stop();
          // `stop()` fires no `ended` event by itself, and the page would not learn of the loss
          // without one.
          track.dispatchEvent(new Event('ended'));
        }
      },
      { source, isLastMicrophone },
    );
  }
}
