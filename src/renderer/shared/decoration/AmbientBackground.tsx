import type { CSSProperties } from 'react';

interface Glow {
  color: string;
  radius: number;
  blur: number;
  strength: number;
  /** Of the disc's centre. */
  place: Pick<CSSProperties, 'left' | 'top'>;
  headStartSeconds: number;
}

// The settings box's shader paints the same three fields, so that the box can take over from it unseen.
const glows: Glow[] = [
  {
    color: 'var(--color-pavu-violet)',
    radius: 260,
    blur: 120,
    strength: 0.25,
    place: { left: 100, top: 100 },
    headStartSeconds: 0,
  },
  {
    color: 'var(--color-pavu-cyan)',
    radius: 280,
    blur: 130,
    strength: 0.15,
    place: { left: 'calc(100% - 152px)', top: 'calc(100% - 88px)' },
    headStartSeconds: 8,
  },
  {
    color: 'var(--color-pavu-indigo)',
    radius: 190,
    blur: 120,
    strength: 0.2,
    place: { left: 'calc(33.3% + 190px)', top: 'calc(33.3% + 190px)' },
    headStartSeconds: 15,
  },
];

const gradientSteps = 16;
const reachInBlurs = 3;

/** A blurred disc drawn as a gradient: a blur filter this wide would be worked out anew on every frame of the drift. */
function styleOf({ color, radius, blur, strength, place, headStartSeconds }: Glow): CSSProperties {
  const reach = radius + reachInBlurs * blur;
  const stops = Array.from({ length: gradientSteps }, (_, step) => {
    const coverage = 1 / (1 + Math.exp((1.702 * ((reach * step) / gradientSteps - radius)) / blur));
    return `rgb(from ${color} r g b / ${(strength * coverage).toFixed(4)})`;
  });
  return {
    ...place,
    width: 2 * reach,
    height: 2 * reach,
    margin: -reach,
    background: `radial-gradient(closest-side, ${stops.join(', ')}, transparent)`,
    animationDelay: `${-headStartSeconds}s`,
  };
}

const glowStyles = glows.map((glow) => ({ key: glow.color, style: styleOf(glow) }));

/** The dark, slowly drifting backdrop of Pavu's windows. It fills its positioned parent. */
export function AmbientBackground() {
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0 overflow-clip bg-pavu-void">
      {glowStyles.map(({ key, style }) => (
        <div key={key} className="absolute motion-safe:animate-pavu-drift" style={style} />
      ))}
      <div className="absolute inset-0 bg-[radial-gradient(rgb(255_255_255/0.35)_1px,transparent_1px)] bg-size-[22px_22px] opacity-18 [mask-image:radial-gradient(black_30%,transparent_75%)]" />
    </div>
  );
}
