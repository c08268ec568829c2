/*
 * Starts the display page and publishes `displayHost`, whose methods the main process calls by
 * name through `page.evaluate`. Window frames and inspection bring their own methods; those for
 * the tray, notifications and clipboard are added here. Clicks on tray entries and banners travel
 * the other way, as action ids.
 */
import { blobsOfContent, contentOfItems } from '../../node/clipboardFormats';
import { actionButton, find, make } from './dom';
import { inspection } from './inspection';
import { startSampleApp } from './sampleApp';
import { startWindowFrames, windowFrames } from './windowFrames';

const notificationLifetimeMs = 6000;

document.documentElement.dataset.appearance = new URLSearchParams(location.search).get('appearance') ?? 'light';
startSampleApp();
startWindowFrames();

globalThis.displayHost = {
  ...windowFrames,
  ...inspection,
  showTray(tray) {
    const holder = find('#tray', HTMLDetailsElement);
    // Without a tray the holder is only hidden; its old icon and menu stay until the next tray
    // replaces them.
    holder.hidden = !tray;
    if (!tray) return;
    Object.assign(find('#tray img', HTMLImageElement), { src: tray.iconURL, alt: tray.tooltip });
    const menu = find('#tray div', HTMLElement);
    menu.replaceChildren(...tray.menu.map(({ actionId, label }) => actionButton(actionId, label)));
    menu.onclick = () => holder.removeAttribute('open');
  },
  showNotification({ label, body, actionId }) {
    const banner = actionButton(actionId, make('b', {}, label), body);
    find('#notifications', HTMLElement).append(banner);
    setTimeout(() => banner.remove(), notificationLifetimeMs);
  },
  readClipboard: async () => contentOfItems(await navigator.clipboard.read()),
  async writeClipboard(content) {
    const blobs = blobsOfContent({ ...content, rtf: undefined });
    // A `ClipboardItem` without any format throws, so empty content is written as empty text,
    // which also clears what was there before.
    if (Object.keys(blobs).length === 0) await navigator.clipboard.writeText('');
    else await navigator.clipboard.write([new ClipboardItem(blobs)]);
  },
};
