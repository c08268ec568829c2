/*
 * Shows what a watch looks for, what it last saw, and a line with a button for checking now. The
 * watch's body supplies the text, and the desk overview tells whether a look is under way. Without
 * an overview the desk part is left out and the rest still shows.
 */
import type { DeskOverview } from '@common/desk/deskState';
import { isOpenTask } from '@common/desk/deskTask';
import { dayMs, hourMs } from '@common/durations';
import { ageLabel } from '@common/places/placeStatus';
import type { PlaceThingOf } from '@common/places/placeThing';
import { Button } from '@renderer/shared/controls/Button';
import { useState } from 'react';

/**
 * Keyed by the body's `every`, as are the words below, so both need an entry for the same
 * cadences.
 */
const WATCH_CADENCE_MS = { hour: hourMs, day: dayMs, week: 7 * dayMs };
const cadenceWords = { hour: 'every hour', day: 'every day', week: 'every week' };

type Watch = PlaceThingOf<'watch'>;

export function WatchView({ watch, deskOverview }: { watch: Watch; deskOverview: DeskOverview | null }) {
  const { target, condition, lastSeen, lastCheckedAt, lastNote, lastHitAt } = watch.body;
  // A look is under way when an open desk task of kind `watch` points at this watch. With no
  // overview this is undefined, hence the `=== true` further down.
  const isLooking = deskOverview?.tasks.some(
    (task) => task.kind === 'watch' && task.thingId === watch.id && isOpenTask(task),
  );

  return (
    <div className="select-text space-y-1.5 whitespace-pre-line text-pavu-text-secondary [&_em]:font-medium [&_em]:text-pavu-text-primary [&_em]:not-italic">
      <p>
        Watching <em>{target}</em> for <em>{condition}</em>.
      </p>
      {lastSeen && <p>{`Last seen${lastCheckedAt ? ` ${ageLabel(lastCheckedAt)}` : ''}: ${lastSeen}`}</p>}
      {lastNote && <p className="text-pavu-text-tertiary">{lastNote}</p>}
      {lastHitAt && <p className="text-pavu-ember">Spotted {ageLabel(lastHitAt)}</p>}
      {deskOverview && <DeskCheck watch={watch} isLooking={isLooking === true} />}
    </div>
  );
}

function DeskCheck({ watch, isLooking }: { watch: Watch; isLooking: boolean }) {
  const [isAsking, setIsAsking] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);

  // The button stays disabled until the answer is in, which keeps a second click from asking
  // twice. A successful answer also clears the problem left by an earlier one.
  async function checkNow(): Promise<void> {
    setIsAsking(true);
    const result = await pavu.checkDeskWatch(watch.id);
    setProblem(result.ok ? null : result.error);
    setIsAsking(false);
  }

  return (
    <>
      <div className="flex items-center gap-3 pt-1">
        <p className="flex-1 text-[11.5px] text-pavu-text-tertiary leading-4">
          {isLooking ? 'Your Desk is looking now…' : cadenceLine(watch.body)}
        </p>
        <Button variant="secondary" size="sm" disabled={isAsking || isLooking} onClick={checkNow}>
          {isLooking ? 'Checking…' : 'Check now'}
        </Button>
      </div>
      {problem && (
        <p role="alert" className="text-[12px] text-pavu-warning">
          {problem}
        </p>
      )}
    </>
  );
}

/**
 * Adds one cadence to the last check. An hourly watch checked at 10:00 reads "next" 11:00 when
 * drawn at 10:30, and "next look soon" when drawn at 11:05, as that time has passed. A watch never
 * checked gets 0, which is long past, and so reads "look soon" too.
 */
function cadenceLine({ every, lastCheckedAt }: Watch['body']): string {
  const nextLookAt = lastCheckedAt ? Date.parse(lastCheckedAt) + WATCH_CADENCE_MS[every] : 0;
  const nextLook =
    nextLookAt > Date.now()
      ? new Date(nextLookAt).toLocaleString([], { weekday: 'short', hour: '2-digit', minute: '2-digit' })
      : 'look soon';
  return `Your Desk checks ${cadenceWords[every]} · next ${nextLook}`;
}
