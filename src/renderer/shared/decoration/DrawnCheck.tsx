/** A check mark that draws itself. */
export function DrawnCheck({ size }: { size: number }) {
  // `pathLength` of 1 makes a dash of 1 as long as the whole stroke, so without the animation the
  // check stands there complete.
  return (
    <svg aria-hidden viewBox="0 0 24 24" width={size} height={size} className="shrink-0 fill-none stroke-current">
      <path
        d="m5 12.5 4.8 4.8L19 7.5"
        pathLength={1}
        strokeDasharray={1}
        strokeWidth={3}
        strokeLinecap="round"
        strokeLinejoin="round"
        className="motion-safe:animate-pavu-draw"
      />
    </svg>
  );
}
