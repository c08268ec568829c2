/*
 * Draws one step of a spark's trail as a list item: a round icon node on the left, with a line
 * down to the next item unless it is the last, and a title button on the right. The step's kind
 * picks the icon and its state picks the colours. Clicking the title folds the step's detail in or
 * out, and that open state lives in the row itself.
 */
import type { AgentStepKind } from '@common/sparks/agentDetail';
import {
  ChevronIcon,
  FileIcon,
  GlobeIcon,
  type IconProps,
  PlugIcon,
  SearchIcon,
  TerminalIcon,
} from '@renderer/shared/icons';
import clsx from 'clsx';
import { type ComponentType, useState } from 'react';
import { FoldedOutput } from './FoldedOutput';
import type { StepItem } from './trailItems';

/**
 * Being a Record over the step kinds, this fails to type-check if a kind is added without an icon.
 */
const stepIcon: Record<AgentStepKind, ComponentType<IconProps>> = {
  web_search: SearchIcon,
  web_fetch: GlobeIcon,
  command: TerminalIcon,
  integration: PlugIcon,
  file: FileIcon,
  memory: FileIcon,
  other: FileIcon,
};

const nodeClassNames: Record<StepItem['state'], string> = {
  running: 'bg-pavu-violet/25 text-pavu-lilac',
  ok: 'bg-white/7 text-pavu-text-secondary',
  error: 'bg-pavu-danger/15 text-pavu-danger',
};

export function StepRow({ step, isLast }: { step: StepItem; isLast: boolean }) {
  // An exit code of 0 still gets a chip, because the check below is against null and not for
  // truthiness.
  const { title, detail, state, exitCode } = step;
  // Without detail the button is disabled and aria-expanded is left off, so a step with nothing to
  // unfold is not announced as collapsed.
  const [isOpen, setIsOpen] = useState(false);

  return (
    <li className="flex gap-2.5">
      <div className="flex flex-col items-center">
        <StepNode step={step} />
        {!isLast && <span className="w-px flex-1 bg-white/10" />}
      </div>
      <div className={clsx('min-w-0 flex-1', !isLast && 'pb-2')}>
        <button
          type="button"
          disabled={!detail}
          aria-expanded={detail ? isOpen : undefined}
          onClick={() => setIsOpen(!isOpen)}
          className={clsx(
            'flex h-5.5 w-full items-center gap-2 rounded-md text-left text-[12.5px] transition-colors enabled:hover:text-pavu-text-primary',
            state === 'running' ? 'text-pavu-lilac' : 'text-pavu-text-secondary',
          )}
        >
          <span className="truncate">{title}</span>
          {exitCode !== null && <ExitChip exitCode={exitCode} />}
          {detail && <ChevronIcon isOpen={isOpen} className="text-pavu-text-tertiary" />}
        </button>
        {isOpen && detail && <FoldedOutput text={detail} />}
      </div>
    </li>
  );
}

function StepNode({ step: { stepKind, state } }: { step: StepItem }) {
  const Icon = stepIcon[stepKind];
  return (
    <span className={clsx('relative grid size-5.5 shrink-0 place-items-center rounded-full', nodeClassNames[state])}>
      {state === 'running' && (
        <span className="absolute inset-0 rounded-full border border-pavu-violet/60 motion-safe:animate-[ping_1.8s_ease-out_infinite]" />
      )}
      <Icon size={11} />
    </span>
  );
}

/**
 * The chip's colour depends on the code alone, not on the step's state: 0 is green, anything else
 * red.
 */
function ExitChip({ exitCode }: { exitCode: number }) {
  return (
    <span
      className={clsx(
        'shrink-0 rounded-md px-1.5 font-mono text-[10px] leading-4.5',
        exitCode === 0 ? 'bg-pavu-success/12 text-pavu-success' : 'bg-pavu-danger/14 text-pavu-danger',
      )}
    >
      exit {exitCode}
    </span>
  );
}
