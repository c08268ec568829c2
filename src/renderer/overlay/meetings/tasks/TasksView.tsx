/*
 * Shows the ranges to pick from in a column, and beside it the tasks of the picked one. The picked
 * range is the only state kept here, and the rest follows from it: the query given to useTaskList,
 * the way groupTasks splits the answer into sections, the heading, and whether a task can be
 * added. Rows send their edits to the store themselves, so no edit passes through this view.
 */
import { formatLocalISODate } from '@common/dates';
import { fromDateKey } from '@common/dayLabels';
import { sum } from '@common/numbers';
import { countOf } from '@common/text';
import { TasksIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useState } from 'react';
import { Notice } from '../../controlCenter/blocks/Notice';
import { PaneHeading } from '../../controlCenter/blocks/PaneHeading';
import { AppVersion, ControlCenterColumn } from '../../controlCenter/frame/ControlCenterColumn';
import { DetailTopBar } from '../../controlCenter/frame/DetailTopBar';
import { restingClassName, selectedClassName } from '../../controlCenter/frame/tabLooks';
import type { TasksViewProps } from '../../controlCenter/viewProps';
import { CountedSection } from '../parts/CountedSection';
import { EmptyPane } from '../parts/EmptyPane';
import { useTaskList } from '../store/meetingsHooks';
import { groupTasks } from './groupTasks';
import { QuickAdd } from './QuickAdd';
import { TaskList } from './TaskRow';
import { emptyCopy, queryForRange, rangeLabels, rangeOrder, type TaskRange } from './taskRanges';

/**
 * RangePane is keyed by the range, so picking another one mounts a fresh pane: its scroll position
 * and the state of the components in it don't carry over.
 */
export function TasksView({ companionState, tabs, dragHandle, onOpenMeeting, onOpenSettings }: TasksViewProps) {
  const [range, setRange] = useState<TaskRange>('today');
  return (
    <>
      <ControlCenterColumn
        dragHandle={dragHandle}
        tabs={tabs}
        onOpenSettings={onOpenSettings}
        footerLeading={<AppVersion version={companionState.appVersion} />}
      >
        <div className="mx-3 min-h-0 flex-1 overflow-y-auto border-white/6 border-t py-3">
          <nav aria-label="Task ranges" className="flex flex-col gap-0.5">
            {rangeOrder.map((each) => (
              <RangeButton key={each} range={each} isSelected={each === range} onClick={() => setRange(each)} />
            ))}
          </nav>
          <p className="mt-4 px-3 text-[11.5px] text-pavu-text-tertiary leading-[17px]">
            Tasks from your meetings, the morning brief, sparks, and anything you ask Pavu to remember.
          </p>
        </div>
      </ControlCenterColumn>
      <RangePane key={range} range={range} dragHandle={dragHandle} onOpenMeeting={onOpenMeeting} />
    </>
  );
}

/**
 * An undefined aria-current leaves the attribute out, so only the selected range is announced as
 * current.
 */
function RangeButton({ range, isSelected, onClick }: { range: TaskRange; isSelected: boolean; onClick(): void }) {
  return (
    <button
      type="button"
      aria-current={isSelected ? 'page' : undefined}
      onClick={onClick}
      className={clsx(
        'h-8.5 rounded-xl px-3 text-left font-medium text-[13px] -outline-offset-1 transition-colors duration-200',
        isSelected ? selectedClassName : restingClassName,
      )}
    >
      {rangeLabels[range]}
    </button>
  );
}

type RangePaneProps = Pick<TasksViewProps, 'dragHandle' | 'onOpenMeeting'> & { range: TaskRange };

function RangePane({ range, dragHandle, onOpenMeeting }: RangePaneProps) {
  // Taken once per render and handed to the query, the grouping, the subtitle and the quick-add
  // default, so that they agree on the day.
  const today = formatLocalISODate();
  // The groups below are drawn whenever there is a value, whatever the status, so a warning and a
  // list can appear together.
  const { value: tasks, status, error } = useTaskList(queryForRange(range, today));
  // Without a value there are no groups either, which is why the empty copy also waits for
  // 'ready': it would otherwise show during loading.
  const groups = groupTasks(range, tasks ?? [], today);
  // Counts the tasks left after grouping, not those the query returned: 200 finished tasks are cut
  // to 150, and 150 is what the heading says. It stays blank until there is a value, so that it
  // doesn't claim zero tasks.
  const count = tasks ? countOf(sum(groups.map((group) => group.tasks.length)), 'task') : '';
  // `new Date('2026-03-05')` would mean midnight UTC, which is still March 4 in New York, so the
  // key goes through fromDateKey.
  const date = fromDateKey(today).toLocaleDateString([], { weekday: 'long', month: 'long', day: 'numeric' });

  return (
    <main className="relative flex min-w-0 flex-1 flex-col">
      <DetailTopBar dragHandle={dragHandle}>
        <PaneHeading subtitle={range === 'today' ? date : count}>{rangeLabels[range]}</PaneHeading>
      </DetailTopBar>
      {range !== 'done' && (
        <div className="px-7 pb-3">
          <QuickAdd defaultDueDate={range === 'today' ? today : null} />
        </div>
      )}
      <div className="scrolled-edge flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto px-7 pt-2 pb-6">
        {status === 'loading' && <EmptyPane>Loading…</EmptyPane>}
        {status === 'error' && <Notice tone="warning">{error || "Couldn't load your tasks."}</Notice>}
        {status === 'ready' && groups.length === 0 && <EmptyPane icon={TasksIcon}>{emptyCopy[range]}</EmptyPane>}
        {groups.map(({ key, title, tone, tasks: grouped }) => (
          <CountedSection key={key} title={title} count={grouped.length} tone={tone}>
            <TaskList tasks={grouped} onOpenMeeting={onOpenMeeting} />
          </CountedSection>
        ))}
      </div>
    </main>
  );
}
