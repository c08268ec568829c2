/*
 * Lays out the take-over: heading and status, the actions that can end or restart it, the guide's
 * messages, the controls for address and typing, and the live picture. All of it follows the
 * `live` state in the take-over store; buttons only send requests, and the view changes when that
 * state does. The panel also steers the keyboard focus, handing it back to the picture whenever no
 * control needs it, since keys reach the Desk's page only from there.
 */
import type { DeskLiveState } from '@common/desk/deskLive';
import { Button } from '@renderer/shared/controls/Button';
import { CloseIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useEffect, useRef, useState } from 'react';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { Notice } from '../../controlCenter/blocks/Notice';
import { Dot } from '../Dot';
import { AddressBar } from './AddressBar';
import { LiveSurface } from './LiveSurface';
import { TypingRow, typingTargetOf } from './TypingRow';
import { useTakeOverStore } from './takeOverStore';
import { headingOf, sublineOf } from './takeOverWords';

/** The Desk's browser, live, under the user's mouse and keys. What is typed here goes to its page and nowhere else. */
export function TakeOverPanel({ onClose }: { onClose(): void }) {
  const live = useTakeOverStore((store) => store.live);
  // Kept here, because the typing row comes and goes with every question.
  const [isEnterAfter, setIsEnterAfter] = useState(true);
  const surface = useRef<HTMLDivElement>(null);
  const focusSurface = () => surface.current?.focus();
  const isLive = live.status === 'live';
  // Null hides the typing row: when the session is not live, or when `typingTargetOf` finds
  // nothing to type into.
  const target = isLive ? typingTargetOf(live) : null;

  // When the control that had the focus has gone, the keys are the page's again.
  useEffect(() => {
    // Runs after every render, as it has no dependency list. The browser moves the focus to the
    // body when the focused element is removed, so this test catches that case and never takes the
    // focus from a field in use.
    if (isLive && document.activeElement === document.body) focusSurface();
  });

  // The address bar shows only without a recipe. `focusSurface` is also given to both input rows,
  // so that after sending, the next keys go to the page.
  return (
    <section
      aria-label="Take-over"
      // A press beside the controls would leave the focus with the box, where Escape closes it and other keys are lost.
      tabIndex={-1}
      onFocus={({ target, currentTarget }) => isLive && target === currentTarget && focusSurface()}
      className="absolute inset-0 flex flex-col gap-2.5 bg-pavu-surface px-5 pt-4 pb-5 outline-none motion-safe:animate-pavu-fade-in"
    >
      <header className="flex min-h-10.5 items-center gap-2 pl-1">
        <div className="mr-2 min-w-0 flex-1">
          <h1 className="truncate font-semibold text-[17px] leading-6 tracking-tight">{headingOf(live)}</h1>
          <p
            role="status"
            title={sublineOf(live)}
            className={clsx(
              'h-4.5 truncate text-[12px] leading-4.5',
              isLive && live.progress?.state === 'stuck' ? 'text-pavu-warning' : 'text-pavu-text-secondary',
            )}
          >
            {sublineOf(live)}
          </p>
        </div>
        <Actions live={live} />
        <IconButton label="Close" onClick={onClose}>
          <CloseIcon />
        </IconButton>
      </header>
      {isLive && <GuideBanners live={live} />}
      {isLive && !live.recipe && <AddressBar url={live.url} onSent={focusSurface} />}
      {target && (
        <TypingRow
          target={target}
          isEnterAfter={isEnterAfter}
          onEnterAfterChange={setIsEnterAfter}
          onTypedIntoPage={focusSurface}
        />
      )}
      <LiveSurface ref={surface} live={live} />
    </section>
  );
}

function Actions({ live: { status, site, recipe, page } }: { live: DeskLiveState }) {
  // Repeats the failed start with the same site, recipe and `page` value. Without a site there is
  // nothing to repeat, and the error falls through to no button at all.
  if (status === 'error' && site) {
    // A start that fails again shows as state, so its reply is not needed.
    return <Button onClick={() => void pavu.startDeskLive(site, recipe?.id ?? null, page)}>Try again</Button>;
  }
  if (status !== 'live') return null;
  // A take-over of a page has no sign-in to confirm, so a single button ends it with false.
  if (page) return <Button onClick={() => pavu.endDeskLive(false)}>Done</Button>;
  return (
    <>
      <Button variant="secondary" onClick={() => pavu.endDeskLive(false, recipe !== null)}>
        {recipe ? 'Had trouble' : 'Not now'}
      </Button>
      <Button onClick={() => pavu.endDeskLive(true)}>I’m signed in</Button>
    </>
  );
}

function GuideBanners({ live: { progress, isReportAsked } }: { live: DeskLiveState }) {
  // "No" is sent as well, as a report without a picture. Neither answer hides the question here;
  // it goes when `isReportAsked` turns false in the live state.
  const report = (screenshot: boolean) => pavu.sendDeskLiveInput({ type: 'report', screenshot });
  // The two notices are independent and can show together. An empty note counts as missing,
  // because `||` passes over it to the default sentence.
  return (
    <>
      {progress?.instruction && (
        <Notice tone="info" className="flex items-center gap-2.5">
          <Dot tone="blue" isPulsing />
          {progress.instruction}
        </Notice>
      )}
      {isReportAsked && (
        <Notice tone="warning" className="flex items-center gap-2">
          <p className="flex-1">
            {progress?.note || 'The guide got stuck.'} Send a picture of this page, with every field hidden, so the
            guide can be fixed?
          </p>
          <Button variant="caution" size="sm" onClick={() => report(true)}>
            Send it
          </Button>
          <Button variant="secondary" size="sm" onClick={() => report(false)}>
            No
          </Button>
        </Notice>
      )}
    </>
  );
}
