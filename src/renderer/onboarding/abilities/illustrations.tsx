/*
 * Draws the small pictures on the ability cards from plain elements and one inline SVG, without
 * image files. The components take no data and keep no state, so any movement comes from CSS: some
 * from utility classes here, some from named classes such as voice-bar and echo that need the
 * stylesheet imported by the page's entry. Sizes are fixed in pixels to suit the 46px high slot on
 * the card.
 */
import clsx from 'clsx';

/**
 * Bar heights in pixels from left to right. Each height is also the bar's React key, so a repeated
 * value would give two bars the same key.
 */
const voiceBarHeights = [8, 16, 26, 14, 22, 10, 18];
/**
 * Offset between neighbouring bars, so they move as a wave rather than together; the seventh bar
 * starts at 6 * 110 = 660 ms.
 */
const voiceBarStaggerMs = 110;

/**
 * Angles in degrees, 120 apart, so the three dots are spread evenly. The angle doubles as the
 * React key and has to be unique.
 */
const satellites = [
  { color: 'var(--color-pavu-cyan)', angle: 20 },
  { color: 'var(--color-pavu-amber)', angle: 140 },
  { color: 'var(--color-pavu-success)', angle: 260 },
];

/**
 * Positioned absolutely, so the parent has to be a positioned element, and the caller's className
 * has to supply both place and size. An inset does both at once: 13px inside the 40px portal
 * leaves an orb of 14px.
 */
function SmallOrb({ className }: { className: string }) {
  return <span className={clsx('small-orb absolute rounded-full', className)} />;
}

export function SeeIllustration() {
  return (
    <div className="relative h-11 w-[74px] overflow-clip rounded-lg border border-white/16 bg-pavu-void/55">
      <div className="flex h-2.5 items-center gap-[3px] bg-white/7 px-1.5 *:size-[3px] *:rounded-full *:bg-white/35">
        <span />
        <span />
        <span />
      </div>
      <div className="flex flex-col gap-1 px-2 pt-[7px] *:h-[3px] *:rounded-full *:bg-white/28">
        <span className="w-4/5" />
        <span className="w-full" />
        <span className="w-1/2" />
      </div>
      <span className="scan-band absolute inset-x-0 top-3 h-4 border-pavu-cyan/90 border-b bg-linear-to-b from-transparent to-pavu-cyan/40" />
    </div>
  );
}

export function TalkIllustration() {
  return (
    <div className="flex items-center gap-[5px] pl-0.5">
      {voiceBarHeights.map((height, index) => (
        <span
          key={height}
          className="voice-bar w-[5px] rounded-full bg-linear-to-t from-pavu-violet to-pavu-cyan shadow-[0_0_8px_rgb(91_124_255/0.55)]"
          style={{ height, animationDelay: `${index * voiceBarStaggerMs}ms` }}
        />
      ))}
    </div>
  );
}

/**
 * The viewBox matches the 104 by 46 box, so path units are pixels. Setting pathLength to 1 lets a
 * single dash of length 1 cover the whole stroke, whatever its real length, so dash values can be
 * given as fractions of the line.
 */
export function DrawIllustration() {
  return (
    <div className="relative h-[46px] w-[104px]">
      <span className="absolute top-5 left-[19px] h-1.5 w-11 rounded-full bg-white/28" />
      <svg aria-hidden viewBox="0 0 104 46" className="absolute inset-0 overflow-visible">
        <path
          d="M72 13C60 5 30 6 14 14-2 23 6 38 36 39c26 1 47-7 44-18C78 12 62 8 47 9"
          pathLength={1}
          strokeDasharray={1}
          strokeWidth={2}
          strokeLinecap="round"
          className="ink-loop fill-none stroke-pavu-ink drop-shadow-[0_0_4px_var(--color-pavu-ink)]"
        />
      </svg>
      <SmallOrb className="top-1 left-[85px] size-2.5" />
    </div>
  );
}

export function ActIllustration() {
  return (
    <div className="relative ml-1 rounded-xl border border-pavu-amber/80 p-1 shadow-[0_0_14px_rgb(255_181_71/0.25)]">
      <span className="echo absolute -inset-px rounded-xl border border-pavu-amber" />
      <span className="block rounded-lg bg-white/12 px-3.5 font-semibold text-[11px] leading-6">Send</span>
    </div>
  );
}

/**
 * Each dot starts at the centre, turns its axis by its angle and then moves 21.5px outwards, onto
 * the middle of the 1px border of the 44px circle. With the two transforms swapped, the dots would
 * stay in one spot and merely turn in place. The wrapper spins them together, while the orb stays
 * outside it and keeps still.
 */
export function SparksIllustration() {
  return (
    <div className="relative size-11 rounded-full border border-white/12">
      <SmallOrb className="inset-[13px]" />
      <div className="absolute inset-0 motion-safe:animate-[spin_7s_linear_infinite]">
        {satellites.map(({ color, angle }) => (
          <span
            key={angle}
            className="absolute inset-0 m-auto size-[7px] rounded-full bg-current shadow-[0_0_8px_1px_currentColor]"
            style={{ color, transform: `rotate(${angle}deg) translateX(21.5px)` }}
          />
        ))}
      </div>
    </div>
  );
}

export function MemoryIllustration() {
  return (
    <div className="flex flex-col items-start text-[10.5px] leading-[15px] *:px-1.5">
      <s className="text-pavu-text-tertiary">lives in Berlin</s>
      <span className="rounded-[5px] bg-pavu-violet/30 font-medium shadow-[0_0_12px_rgb(139_108_255/0.3)]">
        lives in Lisbon
      </span>
      <span className="text-pavu-text-secondary">likes short answers</span>
    </div>
  );
}

export function PortalIllustration() {
  return (
    <div className="relative ml-1 size-10">
      <span className="echo absolute inset-0 rounded-full border border-pavu-amber" />
      <span className="portal-ring absolute inset-0 rounded-full motion-safe:animate-[spin_2.6s_linear_infinite]" />
      <span className="absolute inset-0 rounded-full shadow-[0_0_12px_rgb(255_159_63/0.5),inset_0_0_10px_rgb(255_159_63/0.45)]" />
      <SmallOrb className="inset-[13px]" />
    </div>
  );
}
