/** Calls `onFrame` on every animation frame until the returned function is called. */
export function onEveryFrame(onFrame: (frameTimeMs: number) => void): () => void {
  let request = requestAnimationFrame(function frame(frameTimeMs) {
    // Asked for first, so that a frame may end the loop and a frame that throws does not.
    request = requestAnimationFrame(frame);
    onFrame(frameTimeMs);
  });
  return () => cancelAnimationFrame(request);
}
