/*
 * Plays the user's side of the consent cards: each test starts an action or a send, answers the
 * card by its number or lets time run out, and checks what goes through. Card numbers start at 1
 * for each gate and keep counting across its turns.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ActionGate } from './actionGate';
import { UserStoppedPavuError } from './turnConsent';

// Restores the clock even when the test with fake timers fails halfway.
afterEach(() => vi.useRealTimers());

function watchedGate(shouldAsk = true) {
  const gate = new ActionGate(shouldAsk);
  // Records a number when a card goes up and null when it goes away.
  const shown: (number | null)[] = [];
  gate.on('consentChanged', (request) => shown.push(request?.requestId ?? null));
  const send = (message: string) =>
    gate.currentTurn.confirmOutward({ summary: 'Mail · Send', details: { app: null, to: 'Sam', message } });
  return { gate, shown, send };
}

it('asks once a turn before acting, and takes only the answer to the card that is up', async () => {
  const { gate, shown } = watchedGate();
  const first = gate.currentTurn.authorize('Click Save');
  gate.respondToConsent(7, false);
  // Nothing is awaited before this answer, so authorize has to put its card up before it returns.
  gate.respondToConsent(1, true);
  await first;
  await gate.currentTurn.authorize('Scroll down');
  expect(shown).toEqual([1, null]);

  gate.beginTurn();
  const next = gate.currentTurn.authorize('Click Save');
  // A late click on the first turn's card. Were numbers to restart with each turn, it would allow
  // the new action.
  gate.respondToConsent(1, true);
  gate.respondToConsent(2, false);
  await expect(next).rejects.toThrow('The user declined to let Pavu act.');
  // The refusal ended the whole turn, so this action fails without another card.
  await expect(gate.currentTurn.authorize('Scroll down')).rejects.toThrow('The user stopped Pavu.');
});

it('asks about every send but a retry even when acting is free, until the rest is allowed', async () => {
  const { gate, shown, send } = watchedGate(false);
  await gate.currentTurn.authorize('Click Send');
  const first = send('hello');
  gate.respondToConsent(1, true);
  (await first).keepForRetry();
  // The kept permission covers this one repeat. The same message after it asks again, as card 2.
  await send('hello');
  const second = send('hello');
  gate.respondToConsent(2, true, 'turn');
  await second;
  // The scope 'turn' given to card 2 covers a different message too, but not the next turn, where
  // a card goes up again.
  await send('one more');
  expect(shown).toEqual([1, null, 2, null]);

  gate.beginTurn();
  const nextTurn = send('hello');
  expect(gate.hasPendingConsent).toBe(true);
  gate.stopCurrentTurn();
  await expect(nextTurn).rejects.toBeInstanceOf(UserStoppedPavuError);
});

it('denies an unanswered send after a minute and goes on, an unanswered action after half of one and stops', async () => {
  vi.useFakeTimers();
  const { gate, send } = watchedGate();
  const sending = send('hello');
  vi.advanceTimersByTime(59_999);
  expect(gate.hasPendingConsent).toBe(true);
  vi.advanceTimersByTime(1);
  await expect(sending).rejects.toThrow("The user didn't allow this");

  // The unanswered send left the turn running, so this action still gets a card of its own.
  const acting = gate.currentTurn.authorize('Click Save');
  vi.advanceTimersByTime(30_000);
  await expect(acting).rejects.toThrow('declined');
  await expect(send('hello')).rejects.toBeInstanceOf(UserStoppedPavuError);
});

it.each([true, false])("keeps an earlier turn's card (allowed: %s) from reaching the next turn", async (isAllowed) => {
  const { gate } = watchedGate();
  const earlier = gate.currentTurn.authorize('Click Save');
  gate.respondToConsent(1, isAllowed);
  // The answer has settled the card, but the waiting action resumes only after this line, when its
  // turn is already cancelled. Allowed or not, it must end as stopped.
  gate.beginTurn();
  await expect(earlier).rejects.toThrow('The user stopped Pavu.');

  const next = gate.currentTurn.authorize('Click Save');
  expect(gate.hasPendingConsent).toBe(true);
  gate.respondToConsent(2, true);
  await next;
});
