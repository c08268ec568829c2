/*
 * Provides the header row of the panel in two forms, one for a running session and one for the
 * write-up after it. The rows read the whisper state and send actions, so a button changes its
 * look only once the new state arrives. Whether the panel is collapsed belongs to the parent,
 * which both rows tell through the same collapse props.
 */
import { formatClock } from '@common/dates';
import { secondMs } from '@common/durations';
import type { WhisperState } from '@common/whisper/whisperState';
import { useCompanionState } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { useNow } from '@renderer/shared/hooks/useNow';
import { ChevronDownIcon, CloseIcon, NotesIcon, PauseIcon, PlayIcon, StopIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { chordKeys, isHearingOneSide, isWhispering, statusTitle, whisperHotkeys } from '../labels';
import { WhisperDot } from '../parts/WhisperDot';

const oneSideWarning = 'Only your side can be heard';

interface Collapse {
  isCollapsed: boolean;
  onToggle(): void;
}

export function LiveTopRow({ whisper, collapse }: { whisper: WhisperState; collapse: Collapse }) {
  // Pausing and note-taking need the 'on' phase. Stop is less strict and is disabled only during
  // 'ending', so a session can be stopped in its other phases too.
  const isOn = whisper.phase === 'on';
  // Collapsing hides the pause and notes buttons; the status, the clock and Stop stay within
  // reach.
  return (
    <>
      <WhisperDot size={9} isStill={!isWhispering(whisper)} />
      <h2
        className={clsx('ml-1 font-semibold text-[15px]', isWhispering(whisper) && 'text-pavu-gradient brightness-125')}
      >
        {statusTitle(whisper)}
      </h2>
      <ListenedClock whisper={whisper} />
      {isHearingOneSide(whisper) && (
        <span
          role="img"
          aria-label={oneSideWarning}
          title={oneSideWarning}
          className="size-2 rounded-full bg-pavu-amber"
        />
      )}
      <span className="flex-1" />
      {!collapse.isCollapsed && <PauseButton isPaused={whisper.isPaused} isOn={isOn} />}
      {!collapse.isCollapsed && <NotesButton isOn={isOn} />}
      <CollapseButton {...collapse} subject="the Whisper panel" />
      <Button
        size="sm"
        variant="secondary"
        title="Stop whispering"
        aria-label="Stop whispering"
        disabled={whisper.phase === 'ending'}
        onClick={() => sendAction({ type: 'stopWhisper' })}
      >
        <StopIcon size={10} className="text-pavu-danger" />
        Stop
      </Button>
    </>
  );
}

/**
 * The dot is still here, since no session is running behind the write-up.
 */
export function EndCardTopRow({ collapse }: { collapse: Collapse }) {
  return (
    <>
      <WhisperDot size={9} isStill />
      <h2 className="ml-1 flex-1 font-semibold text-[15px]">Whisper ended</h2>
      <CollapseButton {...collapse} subject="the write-up" />
      <IconButton
        label="Dismiss the write-up"
        title="Dismiss"
        onClick={() => sendAction({ type: 'dismissWhisperEndCard' })}
      >
        <CloseIcon />
      </IconButton>
    </>
  );
}

/** Private asides do not count. */
function ListenedClock({ whisper }: { whisper: WhisperState }) {
  const { startedAt, pausedAt, pausedMs, isPaused } = whisper;
  // Called before the early return below, because React needs the same hooks in the same order on
  // every render.
  const now = useNow(secondMs, isWhispering(whisper));
  // Compared with null, so that a start time of 0 would still count as started.
  if (startedAt === null) return null;
  // During a pause pausedAt stands in for now, which freezes the clock. With startedAt 0, pausedMs
  // 30,000 and now 300,000, what remains is 270,000 ms, and formatClock gets 270 seconds.
  return (
    <span
      role="timer"
      className={clsx('text-[13px] tabular-nums', isPaused ? 'text-pavu-text-tertiary' : 'text-pavu-text-secondary')}
    >
      {formatClock(((pausedAt ?? now) - startedAt - pausedMs) / secondMs)}
    </span>
  );
}

/**
 * Sends the opposite of the state it was given, so the icon and the action agree: a paused session
 * shows the play icon and asks to resume.
 */
function PauseButton({ isPaused, isOn }: { isPaused: boolean; isOn: boolean }) {
  return (
    <IconButton
      label={isPaused ? 'Resume listening' : 'Pause listening'}
      title={isPaused ? 'Resume listening' : 'Pause listening for a private aside'}
      disabled={!isOn}
      onClick={() => sendAction({ type: 'setWhisperPaused', isPaused: !isPaused })}
    >
      {isPaused ? <PlayIcon /> : <PauseIcon className="fill-current" />}
    </IconButton>
  );
}

function NotesButton({ isOn }: { isOn: boolean }) {
  const isMeetingsAvailable = useCompanionState((state) => state.meetings.isAvailable);
  const isTakingNotes = useCompanionState((state) => state.meetings.recording.phase === 'recording');
  // Without the meetings feature there is no button at all; both hooks above have run by then, as
  // they must.
  if (!isMeetingsAvailable) return null;
  const label = isTakingNotes ? 'Stop taking meeting notes' : 'Also take meeting notes';
  // The tooltip names the hotkey only while notes are off; the accessible label leaves it out in
  // both states.
  return (
    <IconButton
      label={label}
      title={isTakingNotes ? label : `${label} (${chordKeys(whisperHotkeys.notes).join('')})`}
      aria-pressed={isTakingNotes}
      disabled={!isOn}
      className="aria-pressed:border-pavu-danger/45! aria-pressed:bg-pavu-danger/15! aria-pressed:text-pavu-danger!"
      onClick={() => sendAction({ type: 'setWhisperNotes', enabled: !isTakingNotes })}
    >
      <NotesIcon size={13} />
    </IconButton>
  );
}

/**
 * The subject goes into the accessible label only, for example "Collapse the write-up", while the
 * tooltip is just the verb.
 */
function CollapseButton({ isCollapsed, onToggle, subject }: Collapse & { subject: string }) {
  const verb = isCollapsed ? 'Expand' : 'Collapse';
  return (
    <IconButton label={`${verb} ${subject}`} title={verb} onClick={onToggle}>
      <ChevronDownIcon size={14} className={clsx('motion-safe:transition', isCollapsed && '-rotate-90')} />
    </IconButton>
  );
}
