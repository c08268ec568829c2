/*
 * Shows one meeting in full: a top bar with an editable title, the time and a menu, and the notes
 * below. The meeting is read from the store by its id, and renaming and deleting go back through
 * the store's edit functions. The pane keeps no copy of the meeting, so what it shows follows the
 * store. The parent learns of a deletion through onDeleted and chooses what to show next.
 */
import type { MeetingDetail } from '@common/meetings/meeting';
import { NotesIcon } from '@renderer/shared/icons';
import { Notice } from '../../controlCenter/blocks/Notice';
import { PaneHeading } from '../../controlCenter/blocks/PaneHeading';
import type { DragHandle } from '../../controlCenter/dragHandle';
import { DetailTopBar } from '../../controlCenter/frame/DetailTopBar';
import { meetingWhenLine } from '../meetingTimes';
import { EmptyPane } from '../parts/EmptyPane';
import { EditButton, InlineField } from '../parts/InlineField';
import { deleteMeeting, renameMeeting } from '../store/edits';
import { useMeetingDetail } from '../store/meetingsHooks';
import { MeetingMenu } from './MeetingMenu';
import { MeetingNotes } from './MeetingNotes';

interface MeetingDetailPaneProps {
  meetingId: string;
  dragHandle: DragHandle;
  onDeleted(): void;
}

export function MeetingDetailPane({ meetingId, dragHandle, onDeleted }: MeetingDetailPaneProps) {
  const { value: meeting, status, error } = useMeetingDetail(meetingId);
  // Null unless the load failed; an error status without a message still gets a sentence.
  const failure = status === 'error' ? error || "Couldn't load this meeting." : null;

  // Without a meeting, a failure or the loading text fills the pane. Once there is one, a failure
  // becomes a notice above the notes, so a failed reload doesn't take away what can already be
  // read. The top bar is drawn in both cases and keeps the drag handle available.
  if (!meeting) {
    return (
      <>
        <DetailTopBar dragHandle={dragHandle} />
        {failure ? <EmptyPane icon={NotesIcon}>{failure}</EmptyPane> : <EmptyPane>Loading…</EmptyPane>}
      </>
    );
  }

  // Nothing waits for the outcome of deleteMeeting: the selection is given up straight after the
  // call, so the pane doesn't linger on a meeting that is going away.
  function handleDelete() {
    deleteMeeting(meetingId);
    onDeleted();
  }

  return (
    <>
      <DetailTopBar dragHandle={dragHandle}>
        <PaneHeading subtitle={meetingWhenLine(meeting)}>
          <MeetingTitle meeting={meeting} />
        </PaneHeading>
        <MeetingMenu onDelete={handleDelete} />
      </DetailTopBar>
      <div className="scrolled-edge flex min-h-0 flex-1 flex-col gap-5 overflow-y-auto px-7 pt-1.5 pb-7">
        {failure && <Notice tone="warning">{failure}</Notice>}
        <MeetingNotes meeting={meeting} />
      </div>
    </>
  );
}

/**
 * InlineField passes its child function the callback that starts editing, and the title itself is
 * the button for it. The id is bound here, so the field deals in text alone.
 */
function MeetingTitle({ meeting: { id, title } }: { meeting: MeetingDetail }) {
  return (
    <InlineField
      value={title}
      label="Meeting title"
      className="w-full"
      onCommit={(edited) => renameMeeting(id, edited)}
    >
      {(edit) => (
        <EditButton title="Rename" pencilSize={13} onClick={edit}>
          {title}
        </EditButton>
      )}
    </InlineField>
  );
}
