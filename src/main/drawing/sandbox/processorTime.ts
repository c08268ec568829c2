/** How long this thread has really computed. Limits count this, so that a busy machine cuts no drawing short. */
export function processorMs(): number {
  const { user, system } = process.threadCpuUsage();
  return (user + system) / 1000;
}

/** How much longer than its limit a run may last by the clock. */
export const clockAllowanceMs: number = 400;
