/*
 * Keeps one iframe for each of the app's windows and lays it over the sample app as its view
 * demands. The `shown` map ties a window's name to its latest view and its elements; showing,
 * removing, focusing and the message handlers all work from it. Frames talk to this page by
 * `postMessage`, and are recognised by their `contentWindow`.
 */
import type { DisplayHost, FrameNotice, WindowView } from '../pageProtocol';
import { actionButton, find, make } from './dom';
import { sampleAppFocus } from './sampleApp';

interface Shown {
  view: WindowView;
  holder: HTMLElement;
  frame: HTMLIFrameElement;
}

const shown = new Map<string, Shown>();

function open(view: WindowView): Shown {
  const frame = make('iframe', {
    name: view.name,
    title: view.title,
    src: view.url,
    // A page loaded from a file has no origin that could be named.
    allow: 'microphone *; autoplay *; clipboard-write *',
  });
  const holder = make('div', { className: 'window' }, frame);
  if (view.hasTitleBar) {
    const closeButton = actionButton(`close ${view.name}`, '×');
    holder.append(Object.assign(closeButton, { className: 'close', ariaLabel: `Close ${view.title}` }));
  }
  find('#windows', HTMLElement).append(holder);
  return { view, holder, frame };
}

/**
 * Null, or a name that is not shown, gives the keyboard back to the element that last had it in
 * the sample app, without scrolling to it.
 */
function focusWindow(name: string | null): void {
  const frame = name === null ? undefined : shown.get(name)?.frame;
  if (frame) frame.contentWindow?.focus();
  else sampleAppFocus().focus({ preventScroll: true });
}

export const windowFrames = {
  showWindow(view) {
    // A known name keeps its iframe, so its page goes on running. Address, title and close button
    // come from the first view; later ones change place, look and classes.
    const { holder, frame } = shown.get(view.name) ?? open(view);
    // The new view must be stored, since the handlers below read `isFocusable`, `isClickThrough`
    // and `bounds` from it.
    shown.set(view.name, { view, holder, frame });
    const { x, y, width, height } = view.bounds;
    Object.assign(holder.style, {
      left: `${x}px`,
      top: `${y}px`,
      width: `${width}px`,
      height: `${height}px`,
      zIndex: view.stackingOrder,
      background: view.backgroundColor,
      visibility: view.isVisible ? 'visible' : 'hidden',
    });
    holder.classList.toggle('titled', view.hasTitleBar);
    holder.classList.toggle('click-through', view.isClickThrough);
    holder.classList.toggle('protected', view.isProtected);
  },
  removeWindow(name) {
    shown.get(name)?.holder.remove();
    shown.delete(name);
  },
  focusWindow,
  setCapturing(isCapturing) {
    document.body.classList.toggle('capturing', isCapturing);
  },
} satisfies Partial<DisplayHost>;

export function startWindowFrames(): void {
  addEventListener('message', ({ source, data }: MessageEvent<FrameNotice>) => {
    const sender = [...shown.values()].find(({ frame }) => frame.contentWindow === source);
    if (!sender) return;
    if (data.notice === 'colorScheme') sender.frame.style.colorScheme = data.colorScheme;
    // A press inside a frame takes the focus there, so a window that may not have it hands it back
    // on release.
    if (data.notice === 'released' && !sender.view.isFocusable) focusWindow(null);
  });
  addEventListener('pointermove', ({ clientX, clientY }) => {
    for (const { view, frame } of shown.values()) {
      if (!view.isClickThrough) continue;
      // Measured from the window's corner: with the pointer at 500, 300 and a window at 480, 250,
      // its page is told 20, 50. Points outside the window are sent too, and may be negative.
      const point = { x: clientX - view.bounds.x, y: clientY - view.bounds.y };
      frame.contentWindow?.postMessage({ notice: 'pointerMoved', point } satisfies FrameNotice, '*');
    }
  });
}
