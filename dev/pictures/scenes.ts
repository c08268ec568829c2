import { minuteMs } from '@common/durations';
import type { Locator } from 'playwright-core';
import { openControlCenter } from '../harness/controlCenter';
import type { RunningPavu } from '../harness/runningPavu';

interface Scene {
  appearance: 'light' | 'dark';
  /** Of the finished picture, in pixels. */
  width: number;
  /** With reduced motion, which opens the control center at once. */
  isStill?: boolean;
  /** Brings the demo to the moment of the picture. Gives what to frame, or null for the whole display. */
  stage(pavu: RunningPavu): Promise<Locator | null>;
}

/** The follow-up pills are the last thing that a drawing shows. */
async function askForDrawing(pavu: RunningPavu, question: string): Promise<void> {
  await pavu.ask(question);
  await pavu.overlay.locator('[data-followups] button').last().waitFor({ timeout: minuteMs });
  await pavu.waitForState(({ voiceState }) => voiceState === 'idle');
}

function card(question: string): Scene {
  return {
    appearance: 'light',
    width: 1000,
    async stage(pavu) {
      await askForDrawing(pavu, question);
      return pavu.overlay.locator('[data-paper]');
    },
  };
}

function tab(name: string): Scene {
  return {
    appearance: 'dark',
    width: 1000,
    isStill: true,
    stage: (pavu) => openControlCenter(pavu, name),
  };
}

export const scenes: Record<string, Scene> = {
  answer: {
    appearance: 'light',
    width: 1920,
    stage: (pavu) => askForDrawing(pavu, 'Explain this email').then(() => null),
  },
  paper: card('How does a web page load?'),
  model: card('How does an engine work?'),
  map: tab('Map'),
  meetings: tab('Meetings'),
  desk: {
    ...tab('Desk'),
    async stage(pavu) {
      const box = await openControlCenter(pavu, 'Desk');
      await pavu.bridge('addDeskTask', 'Reorder my usual coffee');
      await box.getByRole('button', { name: /Order 1 kg/ }).waitFor({ timeout: minuteMs });
      return box;
    },
  },
  spark: {
    ...tab('Sparks'),
    async stage(pavu) {
      await pavu.ask('Send a spark to compare standing desks');
      await pavu.waitForState(({ agents }) => agents.summaries[0]?.status === 'needs_you');
      const box = await openControlCenter(pavu, 'Sparks');
      await box.getByRole('region', { name: 'Needs you' }).getByRole('button').first().click();
      await box.getByRole('textbox', { name: 'Type your answer…' }).fill('A large top');
      await pavu.display().keyboard.press('Enter');
      await pavu.waitForState(({ agents }) => agents.summaries[0]?.status === 'done');
      return box;
    },
  },
};
