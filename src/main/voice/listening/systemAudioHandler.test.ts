/*
 * Installs the handler on a fake desktop and asks it for capture as different windows, to see
 * which gets a grant.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { expect, test } from 'vitest';
import { installSystemAudioHandler } from './systemAudioHandler';

test('system audio goes to the audio window, and not to another that shows the same page', async () => {
  const { windows, displays } = installFakeDesktop();
  void audioWindowBridge.start();
  const [audioWindow] = windows.created;
  audioWindow?.finishLoading();
  // Shows the same page as the audio window, so the page alone cannot earn the grant.
  const impostor = windows.create({ width: 1, height: 1 });
  impostor.load({ page: 'audio' });
  installSystemAudioHandler();
  // The second call must not register a second handler.
  installSystemAudioHandler();
  const ask = (window?: typeof impostor) =>
    windows.setDisplayMediaHandler.mock.lastCall?.[0]({ sender: window?.webContents ?? null, isAudioRequested: true });

  expect(windows.setDisplayMediaHandler).toHaveBeenCalledOnce();
  expect(await ask(audioWindow)).toEqual({ screenSourceId: 'screen:1', withSystemAudio: true });
  expect(await ask(impostor)).toBeNull();
  expect(await ask()).toBeNull();
  // A failed lookup of screens has to come out as a refusal, not as a rejected promise.
  displays.screenSourceIds.mockRejectedValue(new Error('not allowed'));
  expect(await ask(audioWindow)).toBeNull();
});
