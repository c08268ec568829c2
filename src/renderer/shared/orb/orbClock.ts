import { shaderSeconds } from '../gpu/shaderSeconds';

const restingSwirlSpeed = 0.18;
const thinkingSwirlGain = 1.4;

export class OrbClock {
  timeSeconds = 0;
  /**
   * How far the bands have swirled, summed frame by frame. As speed times time, a change of speed would race
   * through the orb's whole past, and an orb some minutes old would flicker whenever it began or ceased to think.
   */
  swirlPhase = 0;

  advanceTo(elapsedMs: number, thinking: number): void {
    const timeSeconds = shaderSeconds(elapsedMs);
    const stepSeconds = timeSeconds - this.timeSeconds;
    const hasStartedOver = stepSeconds < 0;
    this.timeSeconds = timeSeconds;
    if (hasStartedOver) this.swirlPhase = 0;
    else this.swirlPhase += (restingSwirlSpeed + thinkingSwirlGain * thinking) * stepSeconds;
  }
}
