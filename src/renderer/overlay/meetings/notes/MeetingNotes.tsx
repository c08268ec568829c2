/*
 * Lays out what is known of a meeting: a status card, summary, decisions, tasks, speakers and
 * transcript. Each part decides for itself whether it appears, some by the meeting's status and
 * some by whether there is content. A meeting that is processing or has failed can thus still show
 * a summary, decisions or speakers that it already has. No state is kept here; everything comes
 * from the meeting passed in.
 */
import type { MeetingDetail } from '@common/meetings/meeting';
import { CountedSection } from '../parts/CountedSection';
import { TaskList } from '../tasks/TaskRow';
import { MeetingTranscriptFold } from './MeetingTranscriptFold';
import { SpeakerRow } from './SpeakerRow';
import { FailureCard, ProcessingCard } from './statusCards';

const proseClassName = 'wrap-anywhere select-text text-[13.5px] leading-[22px]';

/** Whatever the cloud has made of the meeting so far. */
export function MeetingNotes({ meeting }: { meeting: MeetingDetail }) {
  const { status, summary } = meeting;
  // The text of a decision is also its React key, so repeats have to go first. "Ship", "Hire",
  // "Ship" becomes "Ship", "Hire", and the section's count is 2.
  const decisions = [...new Set(meeting.decisions)];
  return (
    <>
      {status === 'processing' && <ProcessingCard />}
      {status === 'failed' && <FailureCard meeting={meeting} />}
      {summary && (
        <CountedSection title="Summary">
          <p className={`${proseClassName} whitespace-pre-line`}>{summary}</p>
        </CountedSection>
      )}
      {decisions.length > 0 && (
        <CountedSection title="Decisions" count={decisions.length}>
          <ul className={`${proseClassName} list-disc pl-4.5 marker:text-pavu-periwinkle`}>
            {decisions.map((decision) => (
              <li key={decision}>{decision}</li>
            ))}
          </ul>
        </CountedSection>
      )}
      <TaskSections meeting={meeting} />
      <Speakers meeting={meeting} />
      {status === 'ready' && <MeetingTranscriptFold meeting={meeting} />}
    </>
  );
}

function TaskSections({ meeting: { status, tasks } }: { meeting: MeetingDetail }) {
  // Dismissed tasks go before the split, so neither count includes them. With two tasks of the
  // user's, one of them dismissed, and one of somebody else's, both sections count 1.
  const shown = tasks.filter((task) => task.status !== 'dismissed');
  const own = shown.filter(({ isMine }) => isMine);
  const others = shown.filter(({ isMine }) => !isMine);
  // The user's section waits for the ready status and then appears even when empty, because
  // "nothing for you" is an answer that can't be given earlier. The others' section depends on its
  // tasks alone.
  return (
    <>
      {status === 'ready' && (
        <CountedSection title="Your tasks" count={own.length}>
          {own.length > 0 ? (
            <TaskList tasks={own} />
          ) : (
            <p className="text-[13px] text-pavu-text-tertiary">Nothing for you from this one.</p>
          )}
        </CountedSection>
      )}
      {others.length > 0 && (
        <CountedSection title="Others' tasks" count={others.length}>
          <TaskList tasks={others} />
        </CountedSection>
      )}
    </>
  );
}

/**
 * The user's own voice needs no naming and is left out; if no other voice remains, the section
 * goes too. The meeting id is passed along because naming a speaker takes both ids.
 */
function Speakers({ meeting: { id, speakers } }: { meeting: MeetingDetail }) {
  const others = speakers.filter(({ isUser }) => !isUser);
  if (others.length === 0) return null;
  return (
    <CountedSection title="Speakers" count={others.length}>
      <ul>
        {others.map((speaker) => (
          <SpeakerRow key={speaker.id} meetingId={id} speaker={speaker} />
        ))}
      </ul>
      <p className="mt-1.5 text-[11.5px] text-pavu-text-tertiary">Naming a voice updates the tasks it was given.</p>
    </CountedSection>
  );
}
