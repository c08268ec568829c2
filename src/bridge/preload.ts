import { contextBridge, ipcRenderer } from 'electron';
import { bridgeGlobalName, createPavuBridge } from './pageSide';

const pavuBridge = createPavuBridge({
  send: (channel, values) => ipcRenderer.send(channel, ...values),
  invoke: (channel, values) => ipcRenderer.invoke(channel, ...values),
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
