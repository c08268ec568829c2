/*
 * Lists the loops a place holds, each with its text, an optional due date and a button that ends
 * it. The list is shown as given: choosing which loops belong here, and what ending one does, is
 * left to the caller.
 */
import { dayMs } from '@common/durations';
import type { PlaceLoop } from '@common/places/place';
import { Absent, dayAndMonth, GlowDot, RemoveButton, Slot } from './sheetParts';

const warmWithinMs = 10 * dayMs;

export function Loops({ loops, onEnd }: { loops: PlaceLoop[]; onEnd(loopId: string): void }) {
  return (
    <Slot label="Loops">
      {loops.length === 0 && <Absent>Nothing held</Absent>}
      <ul className="space-y-1.5">
        {loops.map((loop) => (
          <li key={loop.id} className="group flex gap-2.5">
            <GlowDot tone={isLoopWarm(loop) ? 'amber' : 'violet'} />
            <span className="min-w-0 flex-1 select-text whitespace-pre-line">{loop.text}</span>
            {loop.dueAt && (
              <span className="shrink-0 text-[11.5px] text-pavu-text-tertiary">{dayAndMonth(loop.dueAt)}</span>
            )}
            <RemoveButton
              title="Stop holding this"
              label={`Stop holding ${loop.text}`}
              onClick={() => onEnd(loop.id)}
            />
          </li>
        ))}
      </ul>
    </Slot>
  );
}

function isLoopWarm({ kind, dueAt }: PlaceLoop): boolean {
  // A waiting loop is warm even without a date. Otherwise the date decides: due in 9 days is warm,
  // in 11 is not, and an overdue one stays warm because the difference is negative.
  return kind === 'waiting' || (dueAt !== null && Date.parse(dueAt) - Date.now() < warmWithinMs);
}
