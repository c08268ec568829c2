/*
 * Replies for a recording that gave no words: one for speech that could not be made out, and one
 * per operating system for a silent microphone.
 */
import type { OperatingSystem } from '@platform/desktop';

export const notHeardLine = "sorry, i didn't catch that. try again.";

export const microphoneSilentLines: Record<OperatingSystem, string> = {
  darwin:
    "i can't hear anything. macos is blocking the microphone, so allow it in system settings, privacy, microphone.",
  win32:
    "i can't hear anything. check that the microphone isn't muted, and is allowed in settings, privacy, microphone.",
  linux: "i can't hear anything. check that the microphone is connected and isn't muted.",
};
