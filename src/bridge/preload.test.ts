/*
 * Loads the preload script against a mocked Electron and checks which error message a page sees
 * when a call fails.
 */
import { contextBridge, ipcRenderer } from 'electron';
import { expect, it, vi } from 'vitest';

vi.mock('electron', () => ({ contextBridge: { exposeInMainWorld: vi.fn() }, ipcRenderer: { invoke: vi.fn() } }));

it("rejects a call with the handler's own message, which a page may show", async () => {
  await import('./preload');
  const [, pavu] = vi.mocked(contextBridge.exposeInMainWorld).mock.lastCall ?? expect.unreachable();
  const wrapped = new Error("Error invoking remote method 'memory:export': CloudApiError: Not signed in");
  vi.mocked(ipcRenderer.invoke).mockRejectedValue(wrapped);
  // The anchors matter: a plain string would also match if Electron's prefix were still there.
  await expect(pavu.exportMemory()).rejects.toThrow(/^Not signed in$/);
});
