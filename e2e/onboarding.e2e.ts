import { readdirSync } from 'node:fs';
import { standInApiKeys } from '@dev/cloud/brain/brainRoutes';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { approveSignIn } from '@dev/cloud/signIn/approveSignIn';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { startStandInCloud } from '@dev/cloud/standInCloud';
import { controlCenter } from '@dev/harness/controlCenter';
import { drawPortal } from '@dev/harness/portalGesture';
import { replaceModels } from '@dev/harness/replaceModels';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { expect, needs, test } from './fixtures';

const phrase = 'Hey Pavu, can you hear me?';
const quickly = { isReducedMotion: true };

function onboardingOf(pavu: RunningPavu) {
  const page = pavu.window('onboarding');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const shows = (title: string) => expect(page.getByRole('heading', { name: title })).toBeVisible();
  return {
    page,
    button,
    shows,
    async continueFrom(title: string) {
      await shows(title);
      await button('Continue').press('Enter');
    },
    async signIn() {
      await pavu.process.control('setConditions', { areLinksHeldBack: true });
      await approveSignIn(await pavu.linkOpenedBy(() => button('Sign in to begin').click()));
    },
    async enterKey(provider: string, key: string) {
      await page.getByLabel(`${provider} API key`).fill(key);
      await button('Save').click();
    },
  };
}

function tourOf(pavu: RunningPavu) {
  const chip = pavu.overlay.getByRole('status', { name: 'Pavu tour' });
  return {
    chip,
    async asksFor(cue: string, stepNumber: number) {
      await expect(chip).toContainText(cue);
      await expect(chip).toHaveAccessibleName(`Pavu tour, step ${stepNumber} of 6`);
    },
    hasSaid: (words: string) => pavu.waitForLog(new RegExp(`🧭 Line \\[clip] "${words}`)),
  };
}

test('a new user goes from the first start to the end of the tour, quitting twice on the way', async ({
  startPavu,
  cloud,
}) => {
  needs('speech');
  test.slow();
  cloud.stateOf(cloudVoice).charactersPerSecond = 200;
  const pavu = await startPavu({ isFresh: true, desktop: quickly, env: { PAVU_VENDOR_BASE_URL: cloud.webBaseURL } });

  await test.step('sign-in, permissions and a bad key', async () => {
    const { page, button, continueFrom, signIn, enterKey } = onboardingOf(pavu);
    await expect(button('Continue')).toBeDisabled();
    await signIn();
    await continueFrom('A companion, right on your screen');
    await continueFrom('All set.');
    await button('Use my own key').press('Enter');
    await enterKey('Anthropic', 'sk-ant-one-that-nobody-issued');
    await expect(page.getByRole('alert')).toHaveText('That key was rejected. Check that you copied all of it.');
    await expect(button('Continue')).toBeDisabled();

    await pavu.restart();
  });

  await test.step('a good key, the microphone and the keys', () => finishOnboarding(pavu));

  await test.step('asking and pointing', async () => {
    const { asksFor, hasSaid } = tourOf(pavu);
    await asksFor('and ask', 1);
    await hasSaid("hey, i'm pavu. let me show");
    await pavu.ask('what is on my screen?');
    await asksFor('Ask where something is', 2);
    await pavu.waitForLog('🧭 Tour points at "');
    await hasSaid('now you try');
    expect(pavu.log).not.toContain('step done: point');
    await pavu.ask('where is the send button?');
    await asksFor('Draw fast circles', 3);

    await pavu.restart();
  });

  await test.step('the rest of the tour', async () => {
    const { chip, asksFor, hasSaid } = tourOf(pavu);
    await asksFor('Draw fast circles', 3);
    await hasSaid('now you draw');
    await drawPortal(pavu);
    await asksFor('Ask, then say “bye”', 3);
    await pavu.display().keyboard.press('Escape');

    await asksFor('Click the orb', 4);
    await pavu.clickOrb();
    await expect(controlCenter(pavu).getByRole('tab', { name: 'Sparks', selected: true })).toBeVisible();
    await asksFor('Tell Pavu something to remember', 5);
    await pavu.display().keyboard.press('Escape');
    await pavu.ask('remember that i prefer short answers');
    await asksFor('Ask for a list of podcasts', 6);
    await pavu.ask('can you put together a list of five good podcasts about design?');
    await hasSaid('that’s the tour. hold control and al');
    await expect(chip).toBeHidden();
  });

  expect(cloud.traffic.received('POST /brain/*')).toEqual([]);
  expect(readdirSync(pavu.profile.path('voice-cache/tour')).length).toBeGreaterThan(30);
});

async function finishOnboarding(pavu: RunningPavu): Promise<void> {
  const { page, button, shows, continueFrom, enterKey } = onboardingOf(pavu);
  await expect(page.getByText('Step 4 of 6')).toBeVisible();
  await replaceModels(pavu, { transcript: phrase });
  await enterKey('Anthropic', standInApiKeys.anthropic);
  await expect(button('Continue')).toBeEnabled();
  await continueFrom("Choose Pavu's brain");

  await shows('Go ahead, Pavu is listening');
  await pavu.speak(phrase);
  await expect(page.getByText(`I heard: “${phrase}”`)).toBeVisible();
  await button('Start').click();
  await pavu.waitForState(({ micCheck }) => micCheck.phase === 'idle');
  await page.getByRole('main').getByRole('button', { name: 'Skip for now' }).click();

  await shows("Let's try it with Pavu");
  await pavu.holdShortcut(() => expect(page.getByText('That’s it. Hold, ask, let go.')).toBeVisible());
  await button('Start the tour').click();
}

test('the tour can be replayed, skipped through and ended from its chip', async ({ startPavu, cloud }) => {
  cloud.stateOf(cloudVoice).charactersPerSecond = 200;
  const pavu = await startPavu({ desktop: quickly });
  const { chip, asksFor } = tourOf(pavu);
  await pavu.send({ type: 'tour', command: 'start' });
  await asksFor('and ask', 1);
  await pavu.click(chip.getByRole('button', { name: 'Skip' }));
  await asksFor('Ask where something is', 2);
  await pavu.click(chip.getByRole('button', { name: 'End tour' }));
  await expect(chip).toBeHidden();

  await pavu.restart();
  expect((await pavu.state()).tour.isActive).toBe(false);
});

test('on macOS the guide leads through the three permissions and comes back after the relaunch', async ({
  startPavu,
}) => {
  const settings = { onboardingResumeStep: 1 };
  const desktop = { ...quickly, os: 'darwin', isPackaged: true } as const;
  const pavu = await startPavu({ isFresh: true, isSignedIn: true, settings, desktop });
  const { page, button, shows, continueFrom } = onboardingOf(pavu);
  const panel = pavu.window('permissionGuide', { role: 'panel' });
  const bar = pavu.window('permissionGuide', { role: 'bar' });
  const open = () => pavu.linkOpenedBy(() => panel.getByRole('button', { name: 'Open', exact: true }).click());
  await pavu.process.control('setConditions', {
    microphone: 'not-determined',
    isAccessibilityTrusted: false,
    screen: 'denied',
    areLinksHeldBack: true,
  });
  await pavu.waitForState((state) => !state.hasScreenRecordingPermission);
  await continueFrom('A companion, right on your screen');
  await button("Let's set them up").click();

  await panel.getByRole('button', { name: 'Allow' }).click();
  await expect(page.getByRole('main')).toBeHidden();
  expect(await open()).toMatch(/Privacy_Accessibility$/);
  await expect(bar.getByText('drag me into the list above')).toBeVisible();
  await pavu.process.control('setConditions', { isAccessibilityTrusted: true });
  await expect(panel.getByText('I need screen recording.')).toBeVisible();
  expect(await open()).toMatch(/Privacy_ScreenCapture$/);
  await expect(bar.getByText('not the audio-only list')).toBeVisible();
  await expect(panel.getByRole('button', { name: 'Quit & reopen' })).toBeVisible();
  await pavu.process.control('setConditions', { screen: 'granted' });
  await expect(panel.getByText('macOS applies it once Pavu reopens')).toBeVisible();
  await expect(panel.getByRole('button', { name: 'Quit & reopen' })).toBeVisible();

  await pavu.send({ type: 'closePermissionGuide' });
  await shows('All set.');
  await pavu.restart();
  await onboardingOf(pavu).shows('All set.');
});

test.describe('with no service', () => {
  test.use({ cloudWay: 'personal' });

  test('onboarding ends with an own key, and the next question goes to its provider', async ({ startPavu }) => {
    const vendor = await startStandInCloud({ way: 'demo' });
    try {
      const pavu = await startPavu({
        isFresh: true,
        desktop: quickly,
        env: { PAVU_VENDOR_BASE_URL: vendor.webBaseURL },
      });
      const { page, button, continueFrom, signIn, enterKey } = onboardingOf(pavu);
      await signIn();
      await continueFrom('A companion, right on your screen');
      await continueFrom('All set.');
      await button('Use my own key').click();
      await page.getByRole('radio', { name: 'OpenAI' }).click();
      await enterKey('OpenAI', standInApiKeys.openai);
      await button('Continue').click();
      await button('Skip for now').click();
      await button('Skip the tour and just wake Pavu').click();
      await expect(pavu.overlay.locator('[data-orb] canvas')).toBeVisible();

      vendor.stateOf(standInBrain).answer(/who is thinking/, ['your own key is.']);
      const turn = await pavu.ask('who is thinking for you?');
      expect(turn).toMatchObject({ outcome: 'answered', pavuText: 'your own key is.' });
      expect(vendor.stateOf(standInBrain).asked[0]?.body).toMatchObject({ model: expect.stringMatching(/^gpt/) });
    } finally {
      await vendor.close();
    }
  });
});
