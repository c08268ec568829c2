// Run on a virtual X display by the test beside it: synthesizes input and prints what the hook saw of it.
import { once } from 'node:events';
import { NativeInputHook } from './nativeInputHook';
import { nativeSynthesis } from './nativeSynthesis';

const hook = new NativeInputHook();
const synthesis = nativeSynthesis();
/**
 * Holds plain objects in order of arrival, each with its event type added.
 */
const seen: object[] = [];
for (const type of ['keydown', 'mousedown', 'wheel'] as const) {
  hook.events.on(type, (event: object) => seen.push({ type, ...event }));
}
hook.start();
synthesis.configure({ pointerPixelsPerSecond: 2400, mousePauseMs: 10, keyPauseMs: 10 });

/**
 * The immediate can run only if the move gives way to the event loop. A move that waits in a busy
 * loop leaves this false.
 */
let hasLoopTurned = false;
setImmediate(() => (hasLoopTurned = true));
await synthesis.movePointer({ x: 200, y: 120 });
const hasBlockedWhileMoving = !hasLoopTurned;

await synthesis.click('right', false);
await synthesis.scroll('down', 1);
// The modifiers are sent first, wherever they stand: Control, Alt and W in one call, then S alone.
await synthesis.pressKeys(['LeftControl', 'W', 'LeftAlt', 'S']);
await synthesis.releaseKeys(['LeftControl', 'W', 'LeftAlt', 'S']);
/**
 * Listening begins before the click, as a release reported earlier than that would be missed.
 */
const lastEventSeen = once(hook.events, 'mouseup');
await synthesis.click('left', false);
await lastEventSeen;

console.log(JSON.stringify({ pointer: await synthesis.pointerPosition(), hasBlockedWhileMoving, seen }));
hook.stop();
