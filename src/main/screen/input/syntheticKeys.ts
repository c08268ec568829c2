import type { SynthesisKey } from '@platform/api/input';

/** The hook hears of a key some time after it was sent. */
const syntheticKeyEchoMs = 400;

interface Send {
  chord: readonly SynthesisKey[];
  endedAt: number | null;
}

const recentSends = new Set<Send>();

/** A clock that was set back must not leave Pavu deaf until it has caught up. */
function forgetPastSends(): void {
  for (const send of recentSends) {
    const sinceMs = send.endedAt === null ? 0 : Date.now() - send.endedAt;
    if (sinceMs < 0 || sinceMs >= syntheticKeyEchoMs) recentSends.delete(send);
  }
}

function echoingChords(): (readonly SynthesisKey[])[] {
  forgetPastSends();
  return [...recentSends].map(({ chord }) => chord);
}

/** While this is true, key events are taken for Pavu's own and not the user's. */
export function isSendingSyntheticKeys(): boolean {
  return echoingChords().length > 0;
}

/** For the keys with which the user stops Pavu: these are its own only when it pressed that very key. */
export function isSendingKey(key: 'Escape' | 'Delete'): boolean {
  return echoingChords().some((chord) => chord.includes(key));
}

/** Text has no `chord`. */
export async function sendingSyntheticKeys(send: () => Promise<void>, chord: SynthesisKey[] = []): Promise<void> {
  forgetPastSends();
  const sending: Send = { chord, endedAt: null };
  recentSends.add(sending);
  try {
    await send();
  } finally {
    sending.endedAt = Date.now();
  }
}
