/*
 * Lists the sites with a login on the Desk and lets the user forget one or all of them. A press
 * goes through `ForgetButtons`, which asks for a second press before it calls `onForget` with a
 * domain, or with null for the whole list. Progress is not tracked here: a row turns to
 * "Forgetting…" and loses its buttons when its `isForgetting` prop says so.
 */
import type { DeskSite } from '@common/desk/deskState';
import { ageLabel } from '@common/places/placeStatus';
import { Button } from '@renderer/shared/controls/Button';
import { useArming } from '@renderer/shared/hooks/useArming';
import type { FocusEvent } from 'react';
import { Dot } from '../Dot';
import { SiteRow, SiteSection } from './SiteRow';

interface SignedInSitesProps {
  sites: DeskSite[];
  /** `null` stands for every site. */
  onForget(domain: string | null): void;
}

/**
 * "Forget all" shows as long as one site is not yet being forgotten: with two sites and one on its
 * way out it stays, with both on their way it goes.
 */
export function SignedInSites({ sites, onForget }: SignedInSitesProps) {
  return (
    <div className="space-y-1.5">
      <SiteSection caption="Signed in on the Desk">
        {sites.length === 0 && (
          <li className="px-3.5 py-2.5 text-[12px] text-pavu-text-secondary leading-4.5">
            None yet. Sign into a site above and Pavu’s Desk can book, order and read behind the login, always asking
            before it acts on your account.
          </li>
        )}
        {sites.map(({ domain, signedInAt, isForgetting }) => (
          <SiteRow
            key={domain}
            leading={<Dot tone={isForgetting ? 'grey' : 'green'} />}
            title={domain}
            detail={isForgetting ? 'Forgetting…' : `Signed in ${ageLabel(signedInAt)}`}
          >
            {!isForgetting && <ForgetButtons label="Forget" armedLabel="Forget" onConfirm={() => onForget(domain)} />}
          </SiteRow>
        ))}
      </SiteSection>
      {sites.some(({ isForgetting }) => !isForgetting) && (
        <ForgetButtons label="Forget all" armedLabel="Forget every site" onConfirm={() => onForget(null)} />
      )}
    </div>
  );
}

/** One button both arms and confirms, so the focus stays on it; when the focus leaves, it disarms. */
function ForgetButtons({ label, armedLabel, onConfirm }: { label: string; armedLabel: string; onConfirm(): void }) {
  const { isArmed, press, disarm } = useArming(onConfirm);

  function disarmOnLeaving({ currentTarget, relatedTarget }: FocusEvent): void {
    // Moving from the armed button to "Keep" stays inside the fieldset and must not disarm, or
    // "Keep" would vanish before its click. When the focus goes to nothing, `relatedTarget` is
    // null, `contains` gives false and the button disarms.
    if (!currentTarget.contains(relatedTarget)) disarm();
  }

  return (
    <fieldset onBlur={disarmOnLeaving} className="flex shrink-0 justify-end gap-1">
      <Button variant={isArmed ? 'danger' : 'ghost'} size="sm" onClick={press}>
        {isArmed ? armedLabel : label}
      </Button>
      {isArmed && (
        <Button variant="ghost" size="sm" onClick={disarm}>
          Keep
        </Button>
      )}
    </fieldset>
  );
}
