import { sendAction } from '@renderer/shared/pavuBridge';

export function startMicCheck(): void {
  sendAction({ type: 'startMicCheck' });
}

/** Null is the automatic choice. Either way the check starts again: a changed selection restarts it by itself. */
export function chooseMicrophone(microphoneLabel: string | null, selectedLabel: string | null): void {
  if (microphoneLabel === selectedLabel) startMicCheck();
  else sendAction({ type: 'setMicrophone', microphoneLabel });
}
