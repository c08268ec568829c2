/** Pulses while the cloud is at work. */
export function WorkingDot() {
  return (
    <span className="size-1.5 shrink-0 rounded-full bg-pavu-lilac shadow-[0_0_8px_var(--color-pavu-violet)] motion-safe:animate-pulse" />
  );
}
