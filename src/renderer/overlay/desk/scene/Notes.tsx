/*
 * Shows the first approvals as buttons, each handing its id to onOpen, and counts the others in a
 * line below.
 */
import type { DeskApproval } from '@common/desk/deskApproval';

/** In degrees; there are as many notes as tilts. */
const noteTilts = [-3.5, 2.5, -1.5];

/** What the Desk asks, as sticky notes on the monitor's edge. */
export function Notes({ approvals, onOpen }: { approvals: DeskApproval[]; onOpen(approvalId: string): void }) {
  // Five approvals leave 2, shown as "+2 more"; two approvals give -1, and the line is left out.
  const otherCount = approvals.length - noteTilts.length;
  // The slice keeps index within noteTilts, so each note finds its tilt.
  return (
    <div className="absolute top-6 -right-29.5 z-1 flex w-42 flex-col gap-3">
      {approvals.slice(0, noteTilts.length).map(({ id, title }, index) => (
        <button
          key={id}
          type="button"
          onClick={() => onOpen(id)}
          className="desk-note relative px-3 pt-2 pb-1 text-left duration-200 hover:-translate-y-0.5 hover:scale-104 motion-safe:animate-pavu-fade-in motion-safe:transition-transform"
          style={{ rotate: `${noteTilts[index]}deg` }}
        >
          <span className="wrap-anywhere line-clamp-2 font-semibold text-[12px] leading-4">{title}</span>
          <span className="block text-right font-semibold text-[#7a4a05] text-[11px] leading-4.5">Look →</span>
        </button>
      ))}
      {otherCount > 0 && (
        <p className="-mt-2.5 text-right font-medium text-[11px] text-pavu-amber">+{otherCount} more</p>
      )}
    </div>
  );
}
