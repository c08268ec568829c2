/** The hook hears of a key some time after it was sent. */
const syntheticKeyEchoMs = 400;

let syntheticKeysInFlight = 0;
let syntheticKeysEndedAt = 0;

/** While this is true, key events are taken for Pavu's own and not the user's. */
export function isSendingSyntheticKeys(): boolean {
  return syntheticKeysInFlight > 0 || Date.now() - syntheticKeysEndedAt < syntheticKeyEchoMs;
}

export async function sendingSyntheticKeys(send: () => Promise<void>): Promise<void> {
  syntheticKeysInFlight++;
  try {
    await send();
  } finally {
    syntheticKeysInFlight--;
    syntheticKeysEndedAt = Date.now();
  }
}
