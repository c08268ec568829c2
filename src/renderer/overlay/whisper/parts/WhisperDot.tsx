/*
 * Draws the blue status dot, with a glow and a pulsing halo unless it is still. Both effects also
 * yield to the system's reduced-motion setting, leaving the plain dot.
 */
import clsx from 'clsx';

export function WhisperDot({ size = 8, isStill = false }: { size?: number; isStill?: boolean }) {
  return (
    <span
      className={clsx(
        'relative inline-block shrink-0 rounded-full bg-whisper-blue',
        !isStill && 'motion-safe:shadow-[0_0_10px_--alpha(var(--color-whisper-blue)/80%)]',
      )}
      style={{ width: size, height: size }}
    >
      {!isStill && (
        <span className="absolute inset-0 rounded-full bg-inherit opacity-0 motion-safe:animate-pavu-halo" />
      )}
    </span>
  );
}
