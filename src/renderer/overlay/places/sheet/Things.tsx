/*
 * Lists the things kept in a place as rows, of which one can be unfolded to show its body and a
 * delete control. Rows are drawn from the loaded detail when there is one and from the place's own
 * summaries until then, so titles show before the read is done. Which row is unfolded is local
 * state, while edits and deletions go through the sheet store, whose new detail comes back in as
 * props.
 */
import type { DeskOverview } from '@common/desk/deskState';
import type { Place, PlaceDetail } from '@common/places/place';
import type { PlaceThingKind, PlaceThingSummary } from '@common/places/placeThing';
import { glideIntoView } from '@renderer/shared/dom/scrolling';
import { ChevronIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useState } from 'react';
import { ConfirmDelete } from '../../controlCenter/blocks/ConfirmDelete';
import type { PlaceSheetStore } from './placeSheetStore';
import { Absent, Slot } from './sheetParts';
import { ThingBody } from './ThingBody';

/**
 * Typed as a Record over the kind, so a kind added to the union fails to compile until it has a
 * mark here.
 */
const thingMarks: Record<PlaceThingKind, string> = {
  list: 'list',
  doc: 'doc',
  table: 'tbl',
  timeline: 'time',
  watch: 'watch',
};

interface ThingsProps {
  place: Place;
  detail: PlaceDetail | null;
  sheet: PlaceSheetStore;
  deskOverview: DeskOverview | null;
}

/** One of them at a time is unfolded. */
export function Things({ place, detail, sheet, deskOverview }: ThingsProps) {
  // Holds the id, not the thing: the store replaces a thing's object when its items change, and
  // the row must stay unfolded through that.
  const [openId, setOpenId] = useState<string | null>(null);
  const things = detail?.things ?? place.things;
  // Searched in the same array the rows are mapped from, so `thing === open` holds for the
  // unfolded row and its full body is at hand. While detail is null this is undefined, and a
  // clicked row turns its chevron but shows no body yet.
  const open = detail?.things.find(({ id }) => id === openId);

  // Folds the row first, then lets the store drop the thing from the detail at once. If the
  // request fails, the store reads the place again, and a thing that comes back is folded. The
  // promise is not awaited, because a failed result is put into the store's `problem`.
  function deleteThing(thingId: string): void {
    setOpenId(null);
    void sheet.deleteThing(thingId);
  }

  return (
    <Slot label="Things">
      {things.length === 0 && <Absent>Lists, docs and plans Pavu keeps here show up as you work.</Absent>}
      <ul className="space-y-1">
        {things.map((thing) => (
          <li
            key={thing.id}
            className={clsx('rounded-xl border bg-white/3', thing.id === openId ? 'border-white/12' : 'border-white/5')}
          >
            <ThingRow
              thing={thing}
              isOpen={thing.id === openId}
              onClick={() => setOpenId(thing.id === openId ? null : thing.id)}
            />
            {thing === open && (
              <div ref={glideIntoView} className="scroll-mb-3 border-white/6 border-t px-3 pt-2.5 pb-1.5">
                <ThingBody thing={open} sheet={sheet} deskOverview={deskOverview} />
                <div className="mt-1.5 -mr-1.5 flex justify-end">
                  <ConfirmDelete
                    label={`Delete ${open.kind}`}
                    armedLabel={`Delete “${open.title}” for good?`}
                    onConfirm={() => deleteThing(open.id)}
                  />
                </div>
              </div>
            )}
          </li>
        ))}
      </ul>
    </Slot>
  );
}

function ThingRow({ thing, isOpen, onClick }: { thing: PlaceThingSummary; isOpen: boolean; onClick(): void }) {
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      onClick={onClick}
      className="flex h-8.5 w-full items-center gap-2.5 rounded-[11px] pr-2.5 pl-2 text-left -outline-offset-1 transition-colors hover:bg-white/4"
    >
      <span className="w-11.5 shrink-0 rounded-md bg-pavu-violet/14 text-center font-semibold text-[9px] text-pavu-lilac uppercase leading-[18px] tracking-[0.06em]">
        {thingMarks[thing.kind]}
      </span>
      <span className="min-w-0 flex-1 truncate font-medium">{thing.title}</span>
      <span className="max-w-[38%] truncate text-[11.5px] text-pavu-text-tertiary">{thing.summary}</span>
      <ChevronIcon isOpen={isOpen} size={11} className="shrink-0 text-pavu-text-tertiary" />
    </button>
  );
}
