/*
 * Presents the companion's abilities as a grid of cards under a heading, with a note about
 * approval below. The cards come from one constant list, and a card's place in that list sets both
 * its position in the grid and the delay of its entrance. There is no state and nothing to fill
 * in, so the step only reads.
 */
import { ShieldIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { ComponentType } from 'react';
import { StepHeading } from '../StepHeading';
import {
  ActIllustration,
  DrawIllustration,
  MemoryIllustration,
  PortalIllustration,
  SeeIllustration,
  SparksIllustration,
  TalkIllustration,
} from './illustrations';

/**
 * Delay added per card, so the grid fills in reading order: the first card starts at 0 ms and the
 * seventh at 6 * 45 = 270 ms.
 */
const riseStaggerMs = 45;

/**
 * Only the starting colour of the card's gradient; the direction and the end colour are shared in
 * AbilityCard. The class names are written out whole because Tailwind finds classes by scanning
 * the source text.
 */
const accentClassNames = {
  default: 'from-pavu-indigo/16',
  amber: 'from-pavu-amber/13',
  violet: 'from-pavu-violet/19',
};

interface Ability {
  illustration: ComponentType;
  title: string;
  description: string;
  accent?: keyof typeof accentClassNames;
  width?: number;
}

/**
 * Sized for three cards in the 796px row: 3 * 257 = 771, which leaves 12.5px for each of the two
 * gaps. Four default cards of 190 make 760 and leave three gaps of 12px, close to the vertical
 * gap.
 */
const wide = 257;

/**
 * The order matters for the wrapping: the four default cards fill the first row and the three wide
 * ones the second. Titles serve as React keys, so they have to stay distinct.
 */
const abilities: Ability[] = [
  { illustration: SeeIllustration, title: 'Sees your screen', description: 'Sees what you see, the moment you ask.' },
  {
    illustration: TalkIllustration,
    title: 'Talks naturally',
    description: 'Ask out loud. It answers in a warm, expressive voice.',
  },
  { illustration: DrawIllustration, title: 'Shows you', description: 'Points and draws on your screen in light.' },
  {
    illustration: ActIllustration,
    title: 'Acts for you',
    description: 'Clicks and types when you say yes. Esc stops it.',
    accent: 'amber',
  },
  {
    illustration: SparksIllustration,
    title: 'Sparks',
    description:
      'Little helpers that research, make lists and CSVs or build small things, then come back with results.',
    accent: 'violet',
    width: wide,
  },
  {
    illustration: MemoryIllustration,
    title: 'Remembers you',
    description: 'Learns how you work over time, and notices what’s changed.',
    accent: 'violet',
    width: wide,
  },
  {
    illustration: PortalIllustration,
    title: 'Portal summon',
    description: 'Trace a few fast circles with your pointer to talk hands-free.',
    accent: 'amber',
    width: wide,
  },
];

export function AbilitiesStep() {
  return (
    <div className="flex flex-col items-center">
      <StepHeading eyebrow="What Pavu does" title="A companion, right on your screen" />
      <ul className="mt-5 flex w-[796px] flex-wrap justify-between gap-y-3">
        {abilities.map((ability, order) => (
          <AbilityCard key={ability.title} order={order} {...ability} />
        ))}
      </ul>
      <p className="mt-4 flex h-8 items-center gap-2 rounded-full border border-pavu-border bg-white/4 px-3.5 text-[12px] text-pavu-text-secondary">
        <ShieldIcon size={13} className="text-pavu-success" />
        <span>
          You approve before Pavu acts, and <strong className="font-semibold text-pavu-text-primary">Esc</strong> stops
          it instantly.
        </span>
      </p>
    </div>
  );
}

/**
 * The width is an inline style because it is a number from the data. The illustration is hidden
 * from assistive technology, which leaves the title and description to carry the meaning.
 */
function AbilityCard(props: Ability & { order: number }) {
  const { illustration: Illustration, title, description, accent = 'default', order, width = 190 } = props;
  return (
    <li
      className={clsx(
        'rounded-[20px] border border-white/8 bg-linear-160 to-75% to-white/2.5 px-4 py-3.5 shadow-pavu-float motion-safe:animate-pavu-rise',
        accentClassNames[accent],
      )}
      style={{ width, animationDelay: `${order * riseStaggerMs}ms` }}
    >
      <div aria-hidden className="flex h-[46px] items-center">
        <Illustration />
      </div>
      <h2 className="mt-2.5 font-semibold text-[13.5px] leading-5">{title}</h2>
      <p className="mt-0.5 text-[12px] text-pavu-text-secondary leading-[17px]">{description}</p>
    </li>
  );
}
