import { distanceToRect } from '@common/geometry/rect';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { expect, test } from './fixtures';

test('a spoken question is answered aloud, with captions, while the orb flies to the target', async ({
  startPavu,
  cloud,
}) => {
  const question = 'Where is the send button?';
  const answer = 'send is right here.';
  cloud.stateOf(recognizer).defaultLine = question;
  const pavu = await startPavu();
  await pavu.send({ type: 'setCaptionsEnabled', enabled: true });

  const orb = pavu.overlay.locator('[data-orb]');
  const sendButton = pavu.sampleApp.getByRole('button', { name: 'Send' });
  const orbDistance = async () => {
    const [orbBox, buttonBox] = await Promise.all([orb.boundingBox(), sendButton.boundingBox()]);
    return orbBox && buttonBox ? distanceToRect(orbBox, buttonBox) : Number.NaN;
  };
  await expect.poll(orbDistance).toBeGreaterThan(200);

  const turn = await pavu.turnStartedBy(() =>
    pavu.holdShortcut(async () => {
      await pavu.waitForState(({ voiceState }) => voiceState === 'listening');
      await pavu.speak(question);
    }),
  );
  await Promise.all([
    expect(pavu.overlay.getByText(answer)).toBeVisible(),
    expect.poll(orbDistance, { intervals: [100] }).toBeLessThan(30),
    pavu.waitForLog(/⏱️ turn: .* heard after \d+ms/),
  ]);

  expect(turn).toMatchObject({ outcome: 'answered', userText: question, pavuText: answer, tools: ['point_at'] });
  expect(cloud.stateOf(standInBrain).asked[0]?.context).toContain('<screen_map>');
  const voiced = cloud.stateOf(cloudVoice).spoken.map(({ text }) => text);
  expect(voiced.join('')).toContain(answer);

  await pavu.waitForState(({ voiceState, captionText }) => voiceState === 'idle' && captionText === '');
  await expect.poll(orbDistance).toBeGreaterThan(200);
});
