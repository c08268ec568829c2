/**
 * Maps progress from 0 to 1 onto eased curves; nothing is clamped, so callers keep progress in
 * that range.
 */
export function easeOutCubic(progress: number): number {
  return 1 - (1 - progress) ** 3;
}

export function easeInOutCubic(progress: number): number {
  // Both halves give 0.5 at half-way, so the curve has no jump.
  return progress < 0.5 ? 4 * progress ** 3 : 1 - (2 - 2 * progress) ** 3 / 2;
}

/** Rises from 0 to 1 at half-way and falls back to 0. */
export function arch(progress: number): number {
  return Math.sin(Math.PI * progress);
}

export function easeInOutQuad(progress: number): number {
  return progress < 0.5 ? 2 * progress ** 2 : 1 - (2 - 2 * progress) ** 2 / 2;
}
