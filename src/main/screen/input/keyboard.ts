import { errorMessage } from '@common/errors';
import { sleep } from '@main/shell/timing';
import type { SynthesisKey } from '@platform/api/input';
import { desktop } from '@platform/desktop';
import { pasteModifierKey, resolveKey } from './keyNames';
import { synthesis } from './synthesis';
import { sendingSyntheticKeys } from './syntheticKeys';

const maximumTypedLength = 48;
const printableAscii = /^[ -~]*$/;
const typingSettleMs = 150;
const pasteWaitMs = 300;

/** Key by key only where that is reliable, which is short plain text on macOS; everything else is pasted. */
export function typeText(text: string): Promise<void> {
  const isTypable = desktop().os === 'darwin' && text.length <= maximumTypedLength && printableAscii.test(text);
  return sendingSyntheticKeys(async () => {
    await (isTypable ? synthesis().type(text) : pasteText(text));
    await sleep(typingSettleMs);
  });
}

/** An unknown name fails the whole chord before any key goes down. */
export async function pressKeyChord(keyNames: string[]): Promise<void> {
  const keys = keyNames.map(resolveKey);
  await sendingSyntheticKeys(() => pressTogether(keys), keys);
}

async function pasteText(text: string): Promise<void> {
  const { clipboard } = desktop();
  const saved = await clipboard.read();
  await clipboard.write({ text });
  try {
    await pressTogether([pasteModifierKey(), 'V']);
    await sleep(pasteWaitMs);
  } finally {
    // Were this to fail the typing, text that has already arrived would be reported as not typed.
    await clipboard
      .write(saved)
      .catch((error) => console.warn('⚠️ Could not put the clipboard back:', errorMessage(error)));
  }
}

/** A press that fails halfway must not leave the user with a modifier held down. */
async function pressTogether(keys: SynthesisKey[]): Promise<void> {
  try {
    await synthesis().pressKeys(keys);
  } finally {
    await synthesis().releaseKeys(keys);
  }
}
