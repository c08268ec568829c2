/**
 * Draws a glowing dot whose halo moves only where reduced motion is not asked for.
 */
export function RecordingDot() {
  return (
    <span className="relative size-2 shrink-0 rounded-full bg-pavu-recording shadow-[0_0_8px_var(--color-pavu-recording)]">
      <span className="absolute inset-0 rounded-full bg-inherit opacity-0 motion-safe:animate-pavu-halo" />
    </span>
  );
}
