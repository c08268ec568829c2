import { standInApiKeys } from '@dev/cloud/brain/brainRoutes';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { controlCenter, openControlCenter, openSettingsSection } from '@dev/harness/controlCenter';
import { expect, test } from './fixtures';

const quickly = { isReducedMotion: true };

test('the box divides out of the orb, is dragged by its header, and opens there again', async ({ startPavu }) => {
  const pavu = await startPavu({ desktop: { displays: [{ width: 1280, height: 720 }] } });
  const { mouse, keyboard } = pavu.display();
  const box = await openSettingsSection(pavu, 'General');
  const before = await box.boundingBox();
  if (!before) throw new Error('The box has no place.');
  expect(before).toMatchObject({ width: 920, height: 620 });

  await mouse.move(before.x + 500, before.y + 30);
  await mouse.down();
  await mouse.move(10, before.y + 20, { steps: 3 });
  await mouse.up();
  const dropped = { ...before, x: 16, y: before.y - 10 };
  await expect.poll(() => box.boundingBox()).toEqual(dropped);

  await keyboard.press('Escape');
  await expect(pavu.overlay.locator('[aria-label="Control center"]')).toBeHidden({ timeout: 40_000 });
  await openControlCenter(pavu);
  expect(await box.boundingBox()).toEqual(dropped);
});

test('each setting changes what it says, and survives a restart', async ({ startPavu }) => {
  const pavu = await startPavu({
    desktop: quickly,
    settings: { orbHomeByDisplay: { '0,0,1440,900': { x: 1380, y: 300 } } },
  });
  const switches = [
    { section: 'General', name: 'Show captions', field: 'areCaptionsEnabled', becomes: true },
    {
      section: 'Memory',
      name: 'Remember things',
      field: 'isMemoryEnabled',
      becomes: false,
      says: 'Paused: nothing new',
    },
    {
      section: 'Orb & portal',
      name: 'Stealth mode',
      field: 'isStealthModeEnabled',
      becomes: false,
      says: 'shows up in screenshots',
    },
    { section: 'Orb & portal', name: 'Shapeshift', field: 'isShapeshiftEnabled', becomes: false },
    { section: 'Orb & portal', name: 'Portal summon', field: 'isPortalGestureEnabled', becomes: false },
    { section: 'Orb & portal', name: 'Ask before acting', field: 'shouldAskBeforeActing', becomes: false },
  ];
  const box = controlCenter(pavu);
  for (const { section, name, becomes, says } of switches) {
    await openSettingsSection(pavu, section);
    const toggle = box.getByRole('switch', { name });
    await toggle.press('Space');
    await expect(toggle).toBeChecked({ checked: becomes });
    if (says) await expect(toggle).toHaveAccessibleDescription(new RegExp(says));
  }
  await box.getByRole('button', { name: 'Reset' }).click();
  await expect(box.getByText('Docked at the right edge of the screen')).toBeVisible();

  await openSettingsSection(pavu, 'Voice');
  await box.getByRole('button', { name: 'Pavu Voice' }).click();
  await box.getByRole('button', { name: 'Emma' }).click();
  await box.getByRole('button', { name: 'Deepgram' }).click();
  await expect(box.getByRole('button', { name: 'Emma' })).toBeHidden();

  await openSettingsSection(pavu, 'Microphone');
  const [microphone] = (await pavu.waitForState((state) => state.availableMicrophoneLabels.length))
    .availableMicrophoneLabels;
  await box.getByRole('button', { name: microphone }).click();
  await expect(box.getByRole('button', { name: microphone, pressed: true })).toBeVisible();

  await pavu.restart();
  expect(await pavu.waitForState((state) => state.cloud.hasConfig)).toMatchObject({
    ...Object.fromEntries(switches.map(({ field, becomes }) => [field, becomes])),
    selectedSpeechProviderId: 'deepgram',
    selectedVoiceId: 'bf_emma',
    selectedMicrophoneLabel: microphone,
  });
  const reopened = await openSettingsSection(pavu, 'Orb & portal');
  await expect(reopened.getByRole('button', { name: 'Reset' })).toBeDisabled();
  await expect(reopened.getByRole('switch', { name: 'Stealth mode' })).not.toBeChecked();

  // The orb stays for as long as the box that it is switched off in.
  await reopened.getByRole('switch', { name: 'Show orb on screen' }).click();
  await reopened.getByRole('button', { name: 'Close settings' }).click();
  await pavu.waitForState((state) => !state.isOverlayVisible);
  await pavu.restart();
  expect(await pavu.state()).toMatchObject({ isOrbEnabled: false, isOverlayVisible: false });
});

test('an own key is checked, chosen, and answers the next question', async ({ startPavu, cloud }) => {
  const pavu = await startPavu({ desktop: quickly, env: { PAVU_VENDOR_BASE_URL: cloud.webBaseURL } });
  const box = await openSettingsSection(pavu, 'Brain');
  const keyField = box.getByLabel('Anthropic API key');
  await keyField.fill('sk-ant-one-that-nobody-issued');
  await keyField.press('Enter');
  await expect(box.getByRole('alert')).toHaveText('That key was rejected. Check that you copied all of it.');

  await keyField.fill(standInApiKeys.anthropic);
  await keyField.press('Enter');
  await expect(box.getByText(`••••${standInApiKeys.anthropic.slice(-4)}`)).toBeVisible();
  await expect(box.getByText('Pavu thinks with Pavu Cloud.')).toBeVisible();
  await box.getByRole('button', { name: 'Your own Claude API key' }).click();
  await expect(box.getByText('Thinking with your Anthropic key.')).toBeVisible();
  await expect(box.getByText('Pavu thinks with Pavu Cloud.')).toBeHidden();
  await box.getByLabel('Anthropic model').fill('  my-own-model ');
  await box.getByLabel('Anthropic model').press('Enter');
  await expect(box.getByLabel('Anthropic model')).toHaveValue('my-own-model');

  await pavu.restart();
  await pavu.waitForState(({ brain }) => brain.activeBrainId === 'anthropic-key');
  await pavu.ask('what is on my screen?');
  expect(cloud.stateOf(standInBrain).asked.at(-1)?.body).toMatchObject({ model: 'my-own-model' });
});

test('the keyboard alone leads to a setting, and never falls out of the box', async ({ startPavu }) => {
  const pavu = await startPavu({ desktop: quickly });
  const box = await openControlCenter(pavu);
  const button = (name: string) => box.getByRole('button', { name, exact: true });
  const press = async (...keys: string[]) => {
    for (const key of keys) await pavu.display().keyboard.press(key);
  };
  const tabs = (count: number) => Array<string>(count).fill('Tab');

  await expect(box).toBeFocused();
  await expect(box.getByRole('tab')).toHaveCount(6);
  await press('Tab', 'ArrowLeft', 'Enter');
  await expect(box.getByRole('tab', { name: 'Whisper', selected: true })).toBeFocused();
  await button('Settings').press('Enter');
  await expect(button('Account')).toBeFocused();

  await press(...tabs(9), 'Enter', ...tabs(3), 'Space');
  await expect(box.getByRole('switch', { name: 'Show captions' })).toBeChecked();
  await press('Tab');
  await expect(button('Back to Whisper')).toBeFocused();
  await press('Shift+Tab');
  await expect(box.getByRole('switch')).toBeFocused();
  await press('Escape');
  await expect(box).toBeHidden();
});

test('signing out brings the sign-in, and About does not hide it for good', async ({ startPavu }) => {
  const pavu = await startPavu({ desktop: quickly });
  const box = await openSettingsSection(pavu, 'Account');
  await box.getByRole('button', { name: 'Sign out' }).click();
  await expect(box.getByRole('button', { name: 'Voice' })).toBeDisabled();

  await box.getByRole('button', { name: 'About' }).click();
  await expect(box.getByRole('button', { name: 'Quit Pavu' })).toBeVisible();
  await box.getByRole('button', { name: 'Back to sign-in' }).click();
  await expect(box.getByRole('button', { name: 'Sign in to begin' })).toBeVisible();

  await pavu.signIn();
  await expect(box.getByRole('heading', { name: 'Your Pavu account' })).toBeVisible();
});
