/*
 * Renders the one hint that belongs to the given `brainSupport`.
 */
import type { AgentsState } from '@common/sparks/agentsState';
import clsx from 'clsx';

/**
 * The `Record` type demands a text for each kind of support, so a new kind does not compile until
 * it has one, and the lookup below needs no fallback.
 */
const brainHints: Record<AgentsState['brainSupport'], string> = {
  none: 'Pavu needs a brain (sign in, or add an API key in settings).',
  'local-only':
    "With only an OpenAI key, sparks can't search the web: they work with files and commands. Add an Anthropic key or Pavu Cloud for research.",
  full: 'Sparks think with Sonnet on your own API key, so the cost shown is an estimate.',
};

/** What it means for sparks that the brain is not the cloud's. */
export function BrainHint({ brainSupport, className }: Pick<AgentsState, 'brainSupport'> & { className?: string }) {
  return (
    <p className={clsx('px-1 text-[11.5px] text-pavu-text-tertiary leading-4', className)}>
      {brainHints[brainSupport]}
    </p>
  );
}
