/*
 * Draws the app's orb, alone or beside its name. The layout counts only the square of `size`,
 * while the larger picture is centred over it and may overlap its neighbours.
 */
import clsx from 'clsx';
import orbPicture from './pavu-orb-192.png';

/** The picture includes the orb's halo, which spills over the mark's own square. */
const pictureScale = 1.6;

export function PavuMark({ size = 32, glow = true }: { size?: number; glow?: boolean }) {
  // Rounded to whole pixels: a size of 18 gives 28.8, so the picture is 29 wide while the mark
  // still takes up 18.
  const pictureSize = Math.round(size * pictureScale);
  return (
    <span role="img" aria-label="Pavu" className="relative inline-block shrink-0" style={{ width: size, height: size }}>
      <img
        src={orbPicture}
        alt=""
        width={pictureSize}
        height={pictureSize}
        draggable={false}
        className={clsx(
          'pointer-events-none absolute top-1/2 left-1/2 max-w-none -translate-1/2 select-none mix-blend-screen motion-safe:animate-pavu-breathe',
          !glow && 'opacity-92',
        )}
      />
    </span>
  );
}

export function PavuWordmark({ markSize = 17 }: { markSize?: number }) {
  return (
    <span className="inline-flex items-center gap-2 font-semibold text-[15px] text-pavu-text-primary tracking-tight">
      <PavuMark size={markSize} glow={false} />
      Pavu
    </span>
  );
}
