/** Runs along the bottom edge of its positioned parent while something is being written. */
export function SweepBar() {
  return (
    <span aria-hidden className="pointer-events-none absolute inset-x-0 bottom-0 h-0.5 overflow-clip">
      <span className="block h-full w-1/3 bg-[linear-gradient(90deg,transparent,var(--color-pavu-violet),var(--color-pavu-cyan),transparent)] motion-safe:animate-pavu-sweep" />
    </span>
  );
}
