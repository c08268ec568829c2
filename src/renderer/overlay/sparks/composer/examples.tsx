/*
 * Offers ready-made tasks in two forms that share one list. The cards hand their task to onStart,
 * which in the composer starts a spark at once, so they can be disabled. The rows hand theirs to
 * onPick, which only fills the field for editing.
 */
import { ArrowRightIcon, FileIcon, GlobeIcon, SearchIcon } from '@renderer/shared/icons';

/**
 * The title doubles as the React key in both forms, so it must stay unique. The task is the full
 * text that is handed on, while the blurb is a shorter wording that only the cards show.
 */
const exampleTasks = [
  {
    title: 'Compare rivals',
    blurb: 'Pricing and features of my 5 closest rivals, as a CSV',
    task: 'Research my 5 closest competitors and compare their pricing and features in a CSV',
    Icon: SearchIcon,
  },
  {
    title: 'Find creators',
    blurb: '20 home-fitness creators with handle, followers and contact',
    task: 'Find 20 Instagram micro-influencers in home fitness (10k to 100k followers) as a CSV with handle, followers, niche and contact',
    Icon: GlobeIcon,
  },
  {
    title: 'Page summary',
    blurb: 'A one-page summary of what I’m reading, with the key numbers',
    task: "Read the page I'm on and write me a one-page summary with the key numbers",
    Icon: FileIcon,
  },
];

/**
 * The cards follow isDisabled because a click starts work directly: with no brain, or while
 * another start is pending, the composer turns them off.
 */
export function ExampleCards({ isDisabled, onStart }: { isDisabled: boolean; onStart(task: string): void }) {
  return (
    <div className="grid grid-cols-3 gap-2.5">
      {exampleTasks.map(({ title, blurb, task, Icon }) => (
        <button
          key={title}
          type="button"
          title="Start this spark"
          disabled={isDisabled}
          onClick={() => onStart(task)}
          className="flex flex-col items-start rounded-2xl border border-pavu-border bg-white/3 p-3 text-left transition-colors duration-200 enabled:hover:border-pavu-periwinkle/40 enabled:hover:bg-white/6 disabled:opacity-50"
        >
          <span className="grid size-7 place-items-center rounded-lg bg-pavu-violet/16 text-pavu-lilac">
            <Icon size={14} />
          </span>
          <span className="mt-2.5 font-semibold text-[13px]">{title}</span>
          <span className="mt-0.5 line-clamp-2 text-[11.5px] text-pavu-text-secondary leading-4">{blurb}</span>
          <span className="mt-auto flex items-center gap-1 pt-2.5 font-semibold text-[12px] text-pavu-periwinkle">
            Start <ArrowRightIcon size={12} />
          </span>
        </button>
      ))}
    </div>
  );
}

/**
 * Takes no disabled flag, as picking a row sends nothing. The row shows the task itself, cut to
 * one line, so the user sees what will land in the field.
 */
export function ExampleRows({ onPick }: { onPick(task: string): void }) {
  return (
    <div className="flex flex-col gap-1.5">
      {exampleTasks.map(({ title, task, Icon }) => (
        <button
          key={title}
          type="button"
          onClick={() => onPick(task)}
          className="flex h-10 items-center gap-3 rounded-xl border border-white/6 bg-white/2.5 px-3.5 text-left text-[13px] text-pavu-text-secondary transition-colors duration-200 hover:border-pavu-border-strong hover:bg-white/5 hover:text-pavu-text-primary"
        >
          <Icon size={14} className="text-pavu-lilac" />
          <span className="truncate">{task}</span>
        </button>
      ))}
    </div>
  );
}
