import { DeskManager } from '@main/desk/deskManager';
import { onTestFinished } from 'vitest';
import { cloudDesk } from '../../cloud/desk/cloudDesk';
import { signedInCloud } from '../signedInCloud';

/** A manager that has read the demo's Desk once. Jobs that it is given stay queued. */
export async function deskUnderTest() {
  const cloud = await signedInCloud();
  const stored = cloud.stateOf(cloudDesk);
  stored.stepMs = 600_000;
  const desk = new DeskManager();
  onTestFinished(() => desk.dispose());
  await desk.refresh();
  return { cloud, desk, stored };
}
