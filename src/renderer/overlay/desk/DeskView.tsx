/*
 * Joins the state of the Desk to the scene, title, composer and sheets, and keeps track of which
 * sheet is open. The overview and the job just sent become one standing that the children read;
 * their callbacks change the sheet here or go out through `pavu` and `useDeskRequests`. During a
 * take-over its panel is added and the rest of the view is made inert.
 */
import type { DeskTask } from '@common/desk/deskTask';
import { useEffect, useRef, useState } from 'react';
import { FullWidthHeader } from '../controlCenter/frame/FullWidthHeader';
import type { DeskViewProps } from '../controlCenter/viewProps';
import { Composer } from './Composer';
import { DeskTitle } from './DeskTitle';
import { deskStandingOf } from './deskStanding';
import { DeskScene } from './scene/DeskScene';
import { DeskSheet, isStillOpen, type OpenSheet } from './sheets/DeskSheet';
import { TakeOverPanel } from './takeOver/TakeOverPanel';
import { startTakeOverSync, useTakeOverStore } from './takeOver/takeOverStore';
import { useDeskImage } from './useDeskImage';
import { useDeskRequests } from './useDeskRequests';

const headerHeight = 64;

/** The user's cloud computer as a small room, with a composer that gives it work and sheets that show the rest. */
export function DeskView({ companionState, isActive, ...header }: DeskViewProps) {
  const { overview, revision } = companionState.desk;
  const { followUp, setFollowUp, justSent, problem, send, takeOver } = useDeskRequests(overview);
  // Closing clears this only while it still holds the sheet being closed, so a late close from an
  // old sheet cannot shut one opened since.
  const [chosenSheet, setSheet] = useState<OpenSheet | null>(null);
  // Any status but 'idle' counts as open, which keeps the panel mounted and the scene's animation
  // off.
  const isTakeOverOpen = useTakeOverStore(({ live }) => live.status !== 'idle');
  const composerField = useRef<HTMLInputElement>(null);

  const standing = deskStandingOf(overview, justSent);
  // The choice is tested against the current standing on each render, so new data can close a
  // sheet without an effect. `chosenSheet` may then still hold the old choice, which is why the
  // code below goes by `sheet`.
  const sheet = chosenSheet && isStillOpen(chosenSheet, standing) ? chosenSheet : null;
  const isSheetOpen = sheet !== null;
  // Null is passed both when there is no desk and when the desk has no screen time yet.
  const screen = useDeskImage('screen', standing.desk?.screenAt ?? null);

  useEffect(() => {
    startTakeOverSync();
    // Tied to mounting and not to `isActive`: set once when the view appears and taken back by the
    // cleanup when it goes.
    pavu.setDeskVisible(true);
    return () => pavu.setDeskVisible(false);
  }, []);

  // The sheet is closed and the field focused in the same step, so the user can type the next job
  // at once. The task stays attached until it is dropped or replaced through `setFollowUp`.
  function startFollowUp(task: DeskTask): void {
    setFollowUp(task);
    setSheet(null);
    composerField.current?.focus();
  }

  return (
    <div className="relative overflow-clip text-[13px] leading-5">
      <div inert={isTakeOverOpen} className="flex h-full flex-col">
        <FullWidthHeader {...header} height={headerHeight} />
        <div className="relative min-h-0 flex-1">
          <DeskScene
            standing={standing}
            screen={screen}
            isAnimated={isActive && !isSheetOpen && !isTakeOverOpen}
            isShifted={isSheetOpen}
            onOpenApproval={(approvalId) => setSheet({ kind: 'approval', approvalId })}
            onOpenTray={() => setSheet({ kind: 'history' })}
            onOpenPile={() => setSheet({ kind: 'onDesk' })}
            onStop={stopTask}
          />
          <DeskTitle standing={standing} onOpenSites={() => setSheet({ kind: 'sites' })} />
          <Composer
            fieldRef={composerField}
            followUp={followUp}
            problem={problem}
            isBesideSheet={isSheetOpen}
            onSend={send}
            onDropFollowUp={() => setFollowUp(null)}
          />
          {sheet && (
            <DeskSheet
              sheet={sheet}
              standing={standing}
              revision={revision}
              onOpen={setSheet}
              onClose={() => setSheet((open) => (open === sheet ? null : open))}
              onStop={stopTask}
              onFollowUp={startFollowUp}
              onTakeOver={(...request) => {
                // Closed first, so that the sheet is not still standing there when the take-over
                // ends.
                setSheet(null);
                void takeOver(...request);
              }}
            />
          )}
        </div>
      </div>
      {isTakeOverOpen && <TakeOverPanel onClose={() => pavu.endDeskLive(null)} />}
    </div>
  );
}

/** The reply is not needed: the next overview shows whether it stopped. */
function stopTask({ id }: DeskTask): void {
  void pavu.stopDeskTask(id);
}
