/**
 * Makes a page's animation frames come at most `framesPerSecond` times a second. Without a graphics card the orb
 * alone keeps a core busy at 60. Runs in the page, so it may use nothing from outside itself.
 */
export function limitFrameRate(framesPerSecond: number): void {
  const requestRealFrame = window.requestAnimationFrame.bind(window);
  const waiting = new Map<number, FrameRequestCallback>();
  let lastId = 0;
  let lastFrameAt = 0;
  let isScheduled = false;

  function runFrame(frameTimeMs: number): void {
    isScheduled = false;
    lastFrameAt = frameTimeMs;
    for (const [id, callback] of [...waiting]) {
      try {
        if (waiting.delete(id)) callback(frameTimeMs);
      } catch (error) {
        reportError(error);
      }
    }
  }

  window.requestAnimationFrame = (callback) => {
    if (!isScheduled) {
      isScheduled = true;
      setTimeout(() => requestRealFrame(runFrame), lastFrameAt + 1000 / framesPerSecond - performance.now());
    }
    waiting.set(++lastId, callback);
    return lastId;
  };
  window.cancelAnimationFrame = (id) => void waiting.delete(id);
}
