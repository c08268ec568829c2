/*
 * Shows the consent request that the companion state holds as pending, and nothing when there is
 * none. The card only displays it: the answer leaves through `ConsentButtons`, tied to the
 * request's id. Recipient and message appear only if the request's details have them.
 */
import { useCompanionState } from '@renderer/shared/companionStore';
import { PavuMark } from '@renderer/shared/decoration/PavuMark';
import clsx from 'clsx';
import { ConsentButtons } from './ConsentButtons';
import { OutgoingMessage } from './OutgoingMessage';

export function ConsentCard() {
  const request = useCompanionState((state) => state.pendingActionConsent);
  if (!request) return null;

  const { requestId, summary, kind, details } = request;
  // Decides the wording and the room for the summary. An outward summary wraps and scrolls, so it
  // can be read in full before consenting; any other is cut to one line, with a note that Allow
  // covers the rest of the request.
  const isOutward = kind === 'outward';
  // The key makes a new card for each request id, so the buttons' state starts afresh and the
  // entry animation plays again.
  return (
    <section
      key={requestId}
      role="alertdialog"
      aria-labelledby="consent-heading"
      aria-describedby="consent-summary"
      className="flex max-h-full flex-col gap-2 rounded-2xl border border-pavu-amber/45 bg-linear-to-b bg-pavu-surface from-pavu-amber/10 to-60% px-3.5 py-2.5 motion-safe:animate-pavu-rise"
    >
      <div className="flex min-h-0 gap-3">
        <div className="pt-1">
          <PavuMark size={26} />
        </div>
        <div className="flex min-w-0 flex-1 flex-col">
          <h1
            id="consent-heading"
            className="font-semibold text-[10px] text-pavu-amber uppercase leading-4 tracking-widest"
          >
            {isOutward ? 'Pavu needs your OK' : 'Pavu wants to act'}
          </h1>
          <p
            id="consent-summary"
            className={clsx(
              'font-semibold text-[13px] leading-[18px]',
              isOutward ? 'wrap-anywhere min-h-4.5 overflow-y-auto' : 'shrink-0 truncate',
            )}
          >
            {summary}
          </p>
          {details?.to && (
            <p className="wrap-anywhere shrink-0 text-[12px] text-pavu-text-secondary leading-[18px]">
              To <span className="font-medium text-pavu-text-primary">{details.to}</span>
            </p>
          )}
          {details?.message && <OutgoingMessage text={details.message} />}
          <p className="mt-1 text-[11px] text-pavu-text-tertiary leading-[14px]">
            {!isOutward && 'Allows the rest of this request. '}Esc stops Pavu anytime.
          </p>
        </div>
      </div>
      <ConsentButtons requestId={requestId} isOutward={isOutward} />
    </section>
  );
}
