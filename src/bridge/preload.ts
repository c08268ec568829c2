import { errorMessage } from '@common/errors';
import { contextBridge, ipcRenderer } from 'electron';
import { bridgeGlobalName, createPavuBridge } from './pageSide';

/** Electron puts its own words, the channel and the error's name in front of a handler's message. */
function rethrowPlainly(error: unknown): never {
  throw new Error(errorMessage(error).replace(/^Error invoking remote method '[^']*': (\w*Error: )?/, ''));
}

const pavuBridge = createPavuBridge({
  send: (channel, values) => ipcRenderer.send(channel, ...values),
  invoke: (channel, values) => ipcRenderer.invoke(channel, ...values).catch(rethrowPlainly),
  subscribe(channel, listener) {
    // The event stays on this side: through its sender a page could reach any channel.
    const forward = (_event: unknown, value: unknown) => listener(value);
    ipcRenderer.on(channel, forward);
    return () => {
      ipcRenderer.off(channel, forward);
    };
  },
});

contextBridge.exposeInMainWorld(bridgeGlobalName, pavuBridge);
