import type { Push } from '../pageProtocol';

type Listener = (event: null, ...values: unknown[]) => void;

const listeners = new Map<string, Set<Listener>>();
let knownState: object | null = null;

function emit(channel: string, values: unknown[]): void {
  for (const listener of [...(listeners.get(channel) ?? [])]) {
    try {
      listener(null, ...values);
    } catch (error) {
      reportError(error);
    }
  }
}

function receive({ channel, values, state }: Push): void {
  if (!state) {
    emit(channel, values);
  } else if (state === 'whole' || knownState) {
    knownState = Object.assign({}, knownState, ...values);
    // A copy, since under Electron no part of a state is the same object as in the one before.
    emit(channel, [structuredClone(knownState)]);
  }
}

globalThis.receivePushes = (pushes) => pushes.forEach(receive);

/** The build gives the bridge script this module in the place of "electron", so both forms run the same bridge. */
export const ipcRenderer = {
  send(channel: string, ...values: unknown[]): void {
    void tellDesktop({ type: 'send', channel, values });
  },
  invoke: (channel: string, ...values: unknown[]) => tellDesktop({ type: 'invoke', channel, values }),
  on(channel: string, listener: Listener): void {
    listeners.set(channel, (listeners.get(channel) ?? new Set<Listener>()).add(listener));
  },
  off(channel: string, listener: Listener): void {
    listeners.get(channel)?.delete(listener);
  },
};

export const contextBridge = {
  exposeInMainWorld(name: string, value: unknown): void {
    Object.defineProperty(globalThis, name, { value });
  },
};
