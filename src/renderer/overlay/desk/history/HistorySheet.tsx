import type { DeskFile, DeskTask } from '@common/desk/deskTask';
import { Chip } from '@renderer/shared/controls/Chip';
import { type Choices, Segmented } from '@renderer/shared/controls/Segmented';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import { SearchIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { Sheet, SheetHeader } from '../sheets/Sheet';
import { DayList } from './DayList';
import { FilePreview } from './FilePreview';
import { FileRow } from './FileRow';
import { endTimeOf, JobRow } from './JobRow';
import { PagedList } from './pagedList';

const searchDelayMs = 220;

type View = 'tasks' | 'files';

const views: Choices<View> = { values: ['tasks', 'files'], labels: { tasks: 'Finished', files: 'Files' } };
const searchHints = { tasks: 'Search what you asked, what it found, file names', files: 'Search file names' };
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
  const [tasks] = useState(() => new PagedList(pavu.getDeskHistory));
  const [files] = useState(() => new PagedList(pavu.getDeskFiles));
  const [view, setView] = useState<View>('tasks');
  const [filter, setFilter] = useState<string>();
  const [query, setQuery] = useState('');
  const [openTaskId, setOpenTaskId] = useState<string | null>(null);
  const [openFile, setOpenFile] = useState<DeskFile | null>(null);
  const q = useSettledText(query.trim());
  const noMatchLine = q && `Nothing matches “${q}”.`;

  useEffect(() => {
    void (view === 'tasks' ? tasks.loadFromStart({ q, filter }) : files.loadFromStart({ q }));
  }, [tasks, files, view, q, filter, revision]);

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
        <SearchField hint={searchHints[view]} value={query} onChange={setQuery} />
        {/* The lists are keyed by what they answer, so that a new search is read from its top. */}
        {view === 'tasks' ? (
          <>
            <div className="flex gap-1.5 px-5 pb-2">
              {filters.map((choice) => (
                <Chip key={choice.label} isSelected={choice.filter === filter} onClick={() => setFilter(choice.filter)}>
                  {choice.label}
                </Chip>
              ))}
            </div>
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

function SearchField({ hint, value, onChange }: { hint: string; value: string; onChange(value: string): void }) {
  return (
    <div className="relative mx-5 mb-2">
      <SearchIcon className="pointer-events-none absolute top-3 left-3 text-pavu-text-tertiary" />
      <input
        aria-label={hint}
        placeholder={hint}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className="text-field w-full pr-2 pl-8 placeholder:text-[12px]"
      />
    </div>
  );
}

/** Follows `text` once the user has stopped typing. */
function useSettledText(text: string): string {
  const [settled, setSettled] = useState(text);
  useTimeout(text, searchDelayMs, () => setSettled(text));
  return settled;
}
