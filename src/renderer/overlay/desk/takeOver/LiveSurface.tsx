/*
 * Shows the frames of the Desk's browser and sends the user's mouse, wheel, keys and pastes back
 * to it. Events reach `useForwarding` only while the status is live; it turns each into a position
 * on the picture, lets the `liveInputs` helpers build the message, and passes that to `forward`,
 * the one place that sends. The picture ignores the pointer itself, so the box around it receives
 * every event and is what positions are measured against.
 */
import { type DeskLiveInput, type DeskLiveState, deskFrameSize } from '@common/desk/deskLive';
import { type DOMAttributes, type KeyboardEvent, type MouseEvent, type Ref, useRef } from 'react';
import { Dot } from '../Dot';
import { keyInput, mouseInput, pasteInput, positionOn, wheelInput } from './liveInputs';
import { useTakeOverStore } from './takeOverStore';
import { surfaceTextOf } from './takeOverWords';

const FRAME_ASPECT = deskFrameSize.width / deskFrameSize.height;
/**
 * The least time between two forwarded moves, which caps them at about 30 a second.
 */
const MOVE_GAP_MS = 33;

/** The picture of the Desk's browser. It has exactly the picture's shape, so a fraction of one is a fraction of the other. */
export function LiveSurface({ live, ref }: { live: DeskLiveState; ref: Ref<HTMLDivElement> }) {
  const { status, site } = live;
  const frame = useTakeOverStore((store) => store.frame);
  const forwarding = useForwarding();
  // The width is the smaller of the room's width and its height times this ratio, so the box fits
  // both ways. In a room of 800 by 300 with a ratio of 2 it is min(800, 600) = 600 wide and 300
  // high. Until a frame arrives the standard frame shape holds the place.
  const aspectRatio = frame ? frame.width / frame.height : FRAME_ASPECT;

  return (
    <div className="grid min-h-0 flex-1 place-items-center [container-type:size]">
      <div
        ref={ref}
        role="application"
        aria-label={site ? `Your Desk's browser on ${site}` : "Your Desk's browser"}
        aria-disabled={status !== 'live'}
        tabIndex={status === 'live' ? 0 : -1}
        onContextMenu={(event) => event.preventDefault()}
        className="relative overflow-hidden rounded-xl bg-pavu-void outline-1 outline-pavu-border-strong outline-offset-0 aria-[disabled=false]:focus:outline-2 aria-[disabled=false]:focus:outline-pavu-periwinkle/70"
        style={{ aspectRatio, width: `min(100cqw, 100cqh * ${aspectRatio})` }}
        {...(status === 'live' && forwarding)}
      >
        {frame && (status === 'live' || status === 'ended') ? (
          <img src={frame.src} alt="" draggable={false} className="pointer-events-none absolute size-full" />
        ) : (
          <p className="absolute inset-0 flex items-center justify-center gap-2.5 px-16 text-center text-[14px] text-pavu-text-secondary">
            {(status === 'starting' || status === 'waiting') && <Dot tone="blue" isPulsing />}
            {surfaceTextOf(live)}
          </p>
        )}
      </div>
    </div>
  );
}

function useForwarding(): DOMAttributes<HTMLDivElement> {
  const lastMoveAt = useRef(0);
  /** A press on a field brings up the typing row, which moves the picture; its release must not turn into a drag. */
  const boundsAtPress = useRef<DOMRect | null>(null);

  // During a press the bounds from its start apply, to moves as well as to the release; otherwise
  // the box is measured anew for each event.
  const positionOf = (event: MouseEvent) =>
    positionOn(boundsAtPress.current ?? event.currentTarget.getBoundingClientRect(), event);

  function forwardButton(kind: 'down' | 'up', event: MouseEvent<HTMLElement>): void {
    event.preventDefault();
    // The line above also cancels the browser's own focusing on a press, so the focus has to be
    // set by hand for the keys to arrive here.
    event.currentTarget.focus();
    // Must come before the position is worked out, so that the press itself uses the fresh bounds;
    // on release they are cleared only after the position has used them.
    if (kind === 'down') boundsAtPress.current = event.currentTarget.getBoundingClientRect();
    const position = positionOf(event);
    forward(position && mouseInput(kind, position, event));
    if (kind === 'up') boundsAtPress.current = null;
  }

  return {
    // With the capture, a drag that ends outside the picture still releases the Desk's button.
    onPointerDown: ({ currentTarget, pointerId }) => currentTarget.setPointerCapture(pointerId),
    onMouseDown: (event) => forwardButton('down', event),
    onMouseUp: (event) => forwardButton('up', event),
    onMouseMove(event) {
      const position = positionOf(event);
      // After a move sent at 100 ms, one at 120 is dropped and one at 133 goes out. Dropped moves
      // are not caught up, but a press or release carries its own position.
      if (!position || event.timeStamp - lastMoveAt.current < MOVE_GAP_MS) return;
      lastMoveAt.current = event.timeStamp;
      forward(mouseInput('move', position, event));
    },
    onWheel(event) {
      const position = positionOf(event);
      forward(position && wheelInput(position, event));
    },
    onKeyDown: (event) => forwardKey('down', event),
    onKeyUp: (event) => forwardKey('up', event),
    onPaste: ({ clipboardData }) => forward(pasteInput(clipboardData.getData('text/plain'))),
  };
}

function forwardKey(kind: 'down' | 'up', event: KeyboardEvent): void {
  // A key for which there is no input is left to the browser and travels on to the handlers
  // outside.
  const input = keyInput(kind, event);
  if (!input) return;
  event.preventDefault();
  // Escape is meant for the Desk's page too, and must not close the box.
  event.stopPropagation();
  forward(input);
}

/**
 * Takes null so that callers can pass on a missing position or an input that came to nothing
 * without a check of their own.
 */
function forward(input: DeskLiveInput | null): void {
  if (input) pavu.sendDeskLiveInput(input);
}
