const unsuitableMicrophonePattern = /virtual|loom|zoom|recorder|blackhole|aggregate|soundflower|teams|iphone|ipad/i;
const dedicatedMicrophonePattern =
  /usb|shure|mv7|yeti|rode|blue|elgato|airpods|headset|razer|hyperx|audio-technica|focusrite|scarlett|jabra|logitech/i;
const builtInMicrophonePattern = /macbook|built-in/i;

/**
 * Leaves out virtual devices and phones, which are listed as inputs but rarely hear the user.
 * A microphone is chosen by its label, so two of the same model count as one.
 */
export function suitableMicrophones(labels: readonly string[]): string[] {
  return [...new Set(labels)].filter((label) => !unsuitableMicrophonePattern.test(label));
}

export function pickRescueMicrophone(labels: readonly string[], excluded: ReadonlySet<string>): string | null {
  const candidates = suitableMicrophones(labels).filter((label) => !excluded.has(label));
  return candidates.toSorted((first, second) => rankOf(first) - rankOf(second))[0] ?? null;
}

/** The built-in microphone comes last: it is the one that goes silent under a closed lid. */
function rankOf(label: string): number {
  if (dedicatedMicrophonePattern.test(label)) return 0;
  return builtInMicrophonePattern.test(label) ? 2 : 1;
}
