/*
 * Composes a decorative emblem, hidden from screen readers, around an `AmbientOrb` that plays the
 * given mood. The rings turn in opposite directions, and only when the system does not ask for
 * reduced motion.
 */
import { AmbientOrb } from './AmbientOrb';
import type { OrbMood } from './orbPalette';

/** The orb as an emblem, inside two slowly turning rings. */
export function HeroOrb({ mood = 'resting' }: { mood?: OrbMood }) {
  // Each dot is a child of its ring and so travels with it. The 85.4% is 50 + 50 × cos 45°, which
  // puts the second dot on the circle's diagonal.
  return (
    <div aria-hidden className="relative grid size-60 shrink-0 place-items-center">
      <div className="absolute inset-0 rounded-full border border-white/6 motion-safe:animate-[spin_24s_linear_infinite]">
        <span className="absolute top-0 left-1/2 size-1.5 -translate-1/2 rounded-full bg-pavu-cyan shadow-[0_0_10px_2px_var(--color-pavu-cyan)]" />
      </div>
      <div className="absolute inset-8 rounded-full border border-dashed border-white/8 motion-safe:animate-[spin_38s_linear_infinite_reverse]">
        <span className="absolute top-[85.4%] left-[85.4%] size-1 -translate-1/2 rounded-full bg-pavu-violet shadow-[0_0_8px_1px_var(--color-pavu-violet)]" />
      </div>
      <AmbientOrb mood={mood} size={1.35} />
    </div>
  );
}
