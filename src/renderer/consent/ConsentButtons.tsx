import type { ConsentScope } from '@common/screen/consentRequest';
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';

export function ConsentButtons({ requestId, isOutward }: { requestId: number; isOutward: boolean }) {
  const respond = (isAllowed: boolean, scope: ConsentScope) =>
    sendAction({ type: 'respondToActionConsent', requestId, isAllowed, scope });

  return (
    <div className="flex shrink-0 justify-end gap-2">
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
