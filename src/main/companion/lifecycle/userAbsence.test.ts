/*
 * Checks what a lock, a sleep and an unlock do to a recording, the portal, a demonstration and a
 * turn. Power events are emitted by hand and the state is mostly read right after, since the
 * handlers in UserAbsence run synchronously.
 */
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, it } from 'vitest';

const circle = { center: { x: 400, y: 400 }, radius: 100 };

it.each(['lock-screen', 'suspend', 'unlock-screen', 'restart', 'lock-screen after key-up'] as const)(
  '%s ends the recording, whose words go nowhere',
  async (what) => {
    const { companion, cloud, audio, press } = await companionUnderTest();
    const keyHook = companion.globalPushToTalkShortcutMonitor;
    const keys = await press();
    if (what === 'lock-screen after key-up') {
      // With the keys up there is no press left for the key hook to cancel. The recording must
      // then end through the isDictating check in handleLeaving.
      keys.letGo();
      cloud.fake.power.events.emit('lock-screen');
    } else {
      // Marks the press as held in the key hook, so that it has one to cancel. On unlock-screen
      // that cancelling comes from SleepRecovery, since UserAbsence itself only lifts the lock.
      keyHook.isShortcutCurrentlyPressed = true;
      if (what === 'restart') keyHook.restart();
      else cloud.fake.power.events.emit(what);
    }
    // Exactly one stop is expected, although leaving can cancel both through the key hook and
    // through PushToTalk.
    expect(audio.commandsOf('stopMicrophone')).toHaveLength(1);
    expect(companion.lassoTracker.isTracking).toBe(false);

    // The final words arrive after the cancelling, and must not become a transcript or a turn.
    keys.finish('delete all my mail');
    expect(companion.getState()).toMatchObject({
      voiceState: 'idle',
      lastTranscript: null,
      isPushToTalkShortcutPressed: false,
    });
  },
);

it.each(['lock-screen', 'suspend'] as const)('%s closes the portal', async (event) => {
  const { companion, cloud } = await companionUnderTest();
  companion.portalGestureDetector.emit('summoned', circle);
  expect(companion.openConversation.isOpen).toBe(true);
  cloud.fake.power.events.emit(event);
  expect(companion.openConversation.isOpen).toBe(false);
});

it('listens to nobody until the screen is unlocked, and then goes on with a demonstration', async () => {
  const { companion, cloud } = await companionUnderTest();
  companion.pushToTalk.hearText('watch this');
  cloud.fake.power.events.emit('lock-screen');
  companion.portalGestureDetector.emit('summoned', circle);
  // PushToTalk looks at the lock before it looks for a demonstration, so this press does not start
  // a narration either.
  companion.globalPushToTalkShortcutMonitor.emit('transition', 'pressed');
  const { openConversation, activity, narrationListener } = companion;
  expect([openConversation.isOpen, activity.isDictating, narrationListener.isListening]).toEqual([false, false, false]);

  // The unlock recomputes the voice state, and that brings the narration listener back without a
  // new request.
  cloud.fake.power.events.emit('unlock-screen');
  expect(narrationListener.isListening).toBe(true);
});

it.each([
  ['lock-screen', true],
  ['suspend', true],
  ['lock-screen', false],
] as const)('%s stops a turn if it has acted (%s)', async (event, hasActed) => {
  const { companion, cloud, brain } = await companionUnderTest();
  // A stalled reply keeps the turn running, so that only the power event can end it.
  brain.willReply(fault.stall());
  companion.pushToTalk.hearText('fill in the form');
  // The turn must have reached the brain before it is marked as acting.
  await expect.poll(() => brain.asked).toHaveLength(1);
  companion.turns.setActing(hasActed);
  cloud.fake.power.events.emit(event);
  // A turn that has acted is stopped, and one that has not goes on, hence the negation.
  expect(companion.turns.isRunning).toBe(!hasActed);
});

it('lets no turn begin to act on a locked screen', async () => {
  const { companion, cloud, brain } = await companionUnderTest();
  // With asking turned off, the lock is what is left to refuse the action.
  companion.actionGate.shouldAskBeforeActing = false;
  brain.willReply(toolCall('type_text', { text: 'see you at six' }), 'it is locked.');
  cloud.fake.power.events.emit('lock-screen');
  // The turn is started directly with the phone as its trigger, because a press would be ignored
  // on a locked screen.
  await companion.turns.runUserTurn('type see you at six', { kind: 'user', trigger: 'phone' });
  expect(companion.agent.lastTurnStats.toolCalls).toMatchObject([
    { isError: true, result: expect.stringContaining('locked') },
  ]);
});
