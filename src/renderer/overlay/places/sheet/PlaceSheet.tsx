/*
 * Shows one place from two sources: `place`, which the list supplies, and `detail`, which the
 * sheet's own store supplies later. Name, state and next step come from the list, while things,
 * loops and trail use the detail. The one store is handed to the parts that change something, and
 * its `problem` and `isBusy` come back to the notice and the footer. A new `revision` is passed on
 * to the store, which ties the sheet to refreshes of the list.
 */
import type { DeskOverview } from '@common/desk/deskState';
import type { Place } from '@common/places/place';
import { ageLabel, isPlaceWarm, lastTouchedLine, placeStatusLine } from '@common/places/placeStatus';
import { CloseIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { Notice } from '../../controlCenter/blocks/Notice';
import { Loops } from './Loops';
import { PlaceSheetStore } from './placeSheetStore';
import { SheetFooter } from './SheetFooter';
import { Absent, GlowDot, Slot } from './sheetParts';
import { Things } from './Things';
import { Trail } from './Trail';

interface PlaceSheetProps {
  place: Place;
  /** Changes with every refresh of the list, which follows every write. */
  revision: number;
  deskOverview: DeskOverview | null;
  /**
   * Called by the close button, and also by the footer once the place has been deleted.
   */
  onClose(): void;
}

/** One place in full. Until its detail has been read, what the list knows of it stands in. */
export function PlaceSheet({ place, revision, deskOverview, onClose }: PlaceSheetProps) {
  // The initializer runs only on mount, so the store stays bound to the first `place.id`. To show
  // another place the sheet must be mounted anew, for example with the id as its key; a changed
  // prop alone would leave the store on the old place.
  const [sheet] = useState(() => new PlaceSheetStore(place.id));
  const { detail, problem, isBusy } = useStore(sheet.state);

  // Runs on mount and after each change of revision. The arrow returns the result of
  // `followRevision`, so a function returned from there would serve as React's cleanup before the
  // next run.
  useEffect(() => sheet.followRevision(revision), [sheet, revision]);

  // The detail's loops are filtered because they carry a status, and only open ones belong here;
  // until the detail arrives, the list's `openLoops` stand in. The trail has no such substitute
  // and gets undefined. Notice and footer sit outside the scrolling part, so they stay in view.
  return (
    <aside
      aria-label={place.name}
      className="flex min-w-0 flex-1 flex-col rounded-tl-3xl border-white/8 border-t border-l bg-pavu-surface/85 text-[13px] leading-5 motion-safe:animate-pavu-rise"
    >
      <SheetHeader place={place} onClose={onClose} />
      {problem && (
        <Notice tone="warning" className="mx-5 mb-2">
          {problem}
        </Notice>
      )}
      <div className="wrap-anywhere mask-y-from-[calc(100%-10px)] min-h-0 flex-1 space-y-4.5 overflow-y-auto px-5 pt-2 pb-4">
        <Slot label="Where we are" aside={ageLabel(place.stateAt)}>
          {place.state ? (
            <p className="select-text whitespace-pre-line text-[14px]">{place.state}</p>
          ) : (
            <Absent>Pavu writes this as you work here.</Absent>
          )}
        </Slot>
        <Slot label="Next">
          {place.next ? (
            <p className="flex select-text gap-2.5 whitespace-pre-line">
              <GlowDot tone={isPlaceWarm(place) ? 'amber' : 'sky'} />
              {place.next}
            </p>
          ) : (
            <Absent>Nothing waiting</Absent>
          )}
        </Slot>
        <Things place={place} detail={detail} sheet={sheet} deskOverview={deskOverview} />
        <Loops
          loops={detail?.loops.filter(({ status }) => status === 'open') ?? place.openLoops}
          onEnd={(loopId) => sheet.endLoop(loopId)}
        />
        <Trail entries={detail?.trail} />
      </div>
      <SheetFooter place={place} sheet={sheet} isBusy={isBusy} onDeleted={onClose} />
    </aside>
  );
}

function SheetHeader({ place, onClose }: Pick<PlaceSheetProps, 'place' | 'onClose'>) {
  // Being dark takes precedence over any other status. "Pavu is working here" is appended
  // separately, so it can follow either form.
  const status = place.isDark ? `Dark · last touched ${lastTouchedLine(place)}` : `Lit · ${placeStatusLine(place)}`;
  return (
    <header className="flex items-start gap-3 px-5 pt-4.5 pb-2">
      <div className="min-w-0 flex-1">
        <h1 className="truncate font-semibold text-[22px] leading-7 tracking-tight">{place.name}</h1>
        <p className={clsx('text-[12px]', isPlaceWarm(place) ? 'text-pavu-ember' : 'text-pavu-text-secondary')}>
          {status}
          {place.isWorking && ' · Pavu is working here'}
        </p>
      </div>
      <IconButton label="Close place" onClick={onClose}>
        <CloseIcon />
      </IconButton>
    </header>
  );
}
