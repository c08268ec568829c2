import type { RunningPavu } from './runningPavu';
import { waitFor } from './waitFor';

const center = { x: 720, y: 450 };
const radius = 100;
const stepRadians = 0.6;
const stepsPerTry = 40;

/** Circles with the pointer until the portal opens. A machine that stutters breaks the circle, as a hand would. */
export async function drawPortal(pavu: RunningPavu): Promise<void> {
  const { mouse } = pavu.display();
  const logLength = pavu.log.length;
  const isSummoned = () => pavu.log.includes('🌀 Portal summoned', logLength);
  await waitFor('the portal to open', async () => {
    for (let step = 0; step < stepsPerTry && !isSummoned(); step++) {
      const angle = step * stepRadians;
      await mouse.move(center.x + radius * Math.cos(angle), center.y + radius * Math.sin(angle));
    }
    return isSummoned();
  });
}
