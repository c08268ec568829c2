/*
 * Sends the user's answer to one consent request, with the scope it covers. An outward request can
 * be allowed singly or for the whole turn; any other offers a single Allow, which sends the scope
 * 'one'. While `isDeaf` holds, `inert` keeps the buttons from taking clicks or focus.
 */
import type { ConsentScope } from '@common/screen/consentRequest';
import { Button } from '@renderer/shared/controls/Button';
import { useIsDeafAtFirst } from '@renderer/shared/hooks/useIsDeafAtFirst';
import { sendAction } from '@renderer/shared/pavuBridge';

export function ConsentButtons({ requestId, isOutward }: { requestId: number; isOutward: boolean }) {
  // The next card may come up at once, with its buttons where these were.
  const isDeaf = useIsDeafAtFirst();
  const respond = (isAllowed: boolean, scope: ConsentScope) =>
    sendAction({ type: 'respondToActionConsent', requestId, isAllowed, scope });

  return (
    <div inert={isDeaf} className="flex shrink-0 justify-end gap-2">
      <Button size="sm" variant="secondary" onClick={() => respond(false, 'one')}>
        Not now
      </Button>
      {isOutward && (
        <Button size="sm" variant="secondary" onClick={() => respond(true, 'turn')}>
          Allow the rest
        </Button>
      )}
      <Button size="sm" onClick={() => respond(true, 'one')}>
        {isOutward ? 'Allow this one' : 'Allow'}
      </Button>
    </div>
  );
}
