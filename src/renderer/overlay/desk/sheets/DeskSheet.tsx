/*
 * Turns an `OpenSheet` value into the one sheet on screen and feeds it from the shared
 * `DeskStanding`. The caller owns which sheet is open: a sheet asks for another through `onOpen`
 * or for none through `onClose`. An approval is held by its id alone, so its data is looked up
 * afresh at each render, and `isStillOpen` lets the caller find out that the id no longer has an
 * approval behind it.
 */
import type { DeskTask } from '@common/desk/deskTask';
import { siteOfUrl } from '../addresses';
import type { DeskStanding } from '../deskStanding';
import { HistorySheet } from '../history/HistorySheet';
import { ApprovalSheet } from './ApprovalSheet';
import { OnDeskSheet } from './OnDeskSheet';
import { SitesSheet } from './SitesSheet';

export type OpenSheet = { kind: 'approval'; approvalId: string } | { kind: 'history' | 'onDesk' | 'sites' };

interface DeskSheetProps {
  sheet: OpenSheet;
  standing: DeskStanding;
  revision: number;
  onOpen(sheet: OpenSheet): void;
  onClose(): void;
  onStop(task: DeskTask): void;
  onFollowUp(task: DeskTask): void;
  /**
   * The approval sheet passes a null recipe and `page` true; the sites sheet passes a recipe id or
   * nothing, and leaves `page` out.
   */
  onTakeOver(site: string, recipeId?: string | null, page?: boolean): void;
}

/** An approval's sheet goes with its approval, wherever that was decided. */
export function isStillOpen(sheet: OpenSheet, { approvals }: DeskStanding): boolean {
  return sheet.kind !== 'approval' || approvals.some(({ id }) => id === sheet.approvalId);
}

/** The one sheet that is open. */
export function DeskSheet({
  sheet,
  standing,
  revision,
  onOpen,
  onClose,
  onStop,
  onFollowUp,
  onTakeOver,
}: DeskSheetProps) {
  const { desk, tasks, approvals, sites, recipes, onDesk, isDeskOnline } = standing;

  switch (sheet.kind) {
    case 'approval': {
      // Undefined once the approval has left the list, and then nothing is rendered. The `key`
      // below remounts the sheet when the id changes, so no state typed for one approval carries
      // over to the next.
      const approval = approvals.find(({ id }) => id === sheet.approvalId);
      return (
        approval && (
          <ApprovalSheet
            key={approval.id}
            approval={approval}
            task={tasks.find(({ id }) => id === approval.taskId)}
            pageSite={desk?.isOnline && desk.screenMode === 'browser' ? siteOfUrl(desk.screenUrl) : null}
            onTakeOver={(site) => onTakeOver(site, null, true)}
            onClose={onClose}
          />
        )
      );
    }
    case 'history':
      return <HistorySheet revision={revision} onFollowUp={onFollowUp} onClose={onClose} />;
    case 'onDesk':
      return (
        <OnDeskSheet
          tasks={onDesk}
          approvals={approvals}
          isDeskOnline={isDeskOnline}
          onStop={onStop}
          onFollowUp={onFollowUp}
          onOpenApproval={(approvalId) => onOpen({ kind: 'approval', approvalId })}
          onClose={onClose}
        />
      );
    case 'sites':
      return (
        <SitesSheet sites={sites} recipes={recipes} waitingTasks={tasks} onTakeOver={onTakeOver} onClose={onClose} />
      );
  }
}
