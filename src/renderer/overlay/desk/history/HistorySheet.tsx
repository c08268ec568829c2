/*
 * Lets the user browse and search the Desk's finished tasks and its files. Both views share one
 * search text; once it settles, an effect has the `PagedList` of the current view load from its
 * start, and `DayList` draws that list and asks it for further pages. A task unfolds within its
 * row, while a file chosen in either view opens as a preview over the list.
 */
import type { DeskFile, DeskTask } from '@common/desk/deskTask';
import { Chip } from '@renderer/shared/controls/Chip';
import { type Choices, Segmented } from '@renderer/shared/controls/Segmented';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { SearchField } from '../../controlCenter/blocks/SearchField';
import { Sheet, SheetHeader } from '../sheets/Sheet';
import { DayList } from './DayList';
import { FilePreview } from './FilePreview';
import { FileRow } from './FileRow';
import { endTimeOf, JobRow } from './JobRow';
import { PagedList } from './pagedList';

/**
 * Typing `inv` with 100 ms between the letters stays below this, so only `inv` is searched for,
 * not `i` or `in`.
 */
const searchDelayMs = 220;

type View = 'tasks' | 'files';

const views: Choices<View> = { values: ['tasks', 'files'], labels: { tasks: 'Finished', files: 'Files' } };
const searchHints = { tasks: 'Search what you asked, what it found, file names', files: 'Search file names' };
/**
 * No filter is undefined and not a word of its own, so 'All' is the chip selected at the start.
 */
const filters = [
  { filter: undefined, label: 'All' },
  { filter: 'files', label: 'With files' },
  { filter: 'failed', label: "Didn't finish" },
];

interface HistorySheetProps {
  /** Moves whenever something on the Desk has changed. */
  revision: number;
  onFollowUp(task: DeskTask): void;
  onClose(): void;
}

export function HistorySheet({ revision, onFollowUp, onClose }: HistorySheetProps) {
  // Made once in the initialiser, so both lists live as long as the sheet. A new list on each
  // render would lose the loaded pages and, being a dependency of the effect below, set off
  // another load every time.
  const [tasks] = useState(() => new PagedList(pavu.getDeskHistory));
  const [files] = useState(() => new PagedList(pavu.getDeskFiles));
  const [view, setView] = useState<View>('tasks');
  const [filter, setFilter] = useState<string>();
  const [query, setQuery] = useState('');
  // A single id, so opening one row closes the one that was open.
  const [openTaskId, setOpenTaskId] = useState<string | null>(null);
  const [openFile, setOpenFile] = useState<DeskFile | null>(null);
  // Trimmed before it settles, so a space at the end does not start another search. The field
  // itself keeps the text as typed.
  const q = useSettledText(query.trim());
  // Falsy when nothing is searched for, which lets each view fall back to its own empty line.
  const noMatchLine = q && `Nothing matches “${q}”.`;

  useEffect(() => {
    // Only the view on show is loaded. The other one is read when the user switches to it, since
    // `view` is a dependency, and a new `revision` reads the current one again from the start. The
    // filter applies to tasks alone.
    void (view === 'tasks' ? tasks.loadFromStart({ q, filter }) : files.loadFromStart({ q }));
  }, [tasks, files, view, q, filter, revision]);

  // Search text and filter outlast the switch; only the unfolded row is closed.
  function show(chosen: View): void {
    setView(chosen);
    setOpenTaskId(null);
  }

  return (
    <Sheet label="Finished work">
      {openFile && <FilePreview file={openFile} onBack={() => setOpenFile(null)} onClose={onClose} />}
      {/* Hidden but still laid out under a preview, so that the list keeps its place. */}
      <div className={clsx('absolute inset-0 flex flex-col', openFile && 'invisible')}>
        <SheetHeader onClose={onClose}>
          <Segmented label="Show" value={view} choices={views} onChange={show} />
        </SheetHeader>
        <SearchField
          hint={searchHints[view]}
          value={query}
          onChange={setQuery}
          className="mx-5 mb-2 *:placeholder:text-[12px]"
        />
        {/* The lists are keyed by what they answer, so that a new search is read from its top. */}
        {view === 'tasks' ? (
          <>
            <FilterChips filter={filter} onChange={setFilter} />
            <DayList
              key={`${filter}:${q}`}
              list={tasks}
              timeOf={endTimeOf}
              emptyLine={noMatchLine || 'Work the Desk finishes lands here.'}
            >
              {(task) => (
                <JobRow
                  task={task}
                  isOpen={task.id === openTaskId}
                  onToggle={() => setOpenTaskId(task.id === openTaskId ? null : task.id)}
                  onOpenFile={setOpenFile}
                  onFollowUp={() => onFollowUp(task)}
                />
              )}
            </DayList>
          </>
        ) : (
          <DayList
            key={q}
            list={files}
            timeOf={(file) => file.createdAt}
            emptyLine={noMatchLine || 'Files the Desk makes land here.'}
          >
            {(file) => <FileRow file={file} detail={file.task?.text} onOpen={() => setOpenFile(file)} />}
          </DayList>
        )}
      </div>
    </Sheet>
  );
}

function FilterChips({ filter, onChange }: { filter: string | undefined; onChange(filter: string | undefined): void }) {
  return (
    <div className="flex gap-1.5 px-5 pb-2">
      {filters.map((choice) => (
        <Chip key={choice.label} isSelected={choice.filter === filter} onClick={() => onChange(choice.filter)}>
          {choice.label}
        </Chip>
      ))}
    </div>
  );
}

/** Follows `text` once the user has stopped typing. */
function useSettledText(text: string): string {
  // Starts out as the given text, so the first load does not have to wait for the delay.
  const [settled, setSettled] = useState(text);
  useTimeout(text, searchDelayMs, () => setSettled(text));
  return settled;
}
