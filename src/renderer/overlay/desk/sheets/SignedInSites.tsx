import type { DeskSite } from '@common/desk/deskState';
import { ageLabel } from '@common/places/placeStatus';
import { Button } from '@renderer/shared/controls/Button';
import { useState } from 'react';
import { Dot } from '../Dot';
import { SiteRow, SiteSection } from './SiteRow';

interface SignedInSitesProps {
  sites: DeskSite[];
  /** `null` stands for every site. */
  onForget(domain: string | null): void;
}

export function SignedInSites({ sites, onForget }: SignedInSitesProps) {
  const [armed, setArmed] = useState<{ domain: string | null } | null>(null);

  // One button both arms and confirms, so that the keyboard's focus stays on it.
  function forgetButtons(domain: string | null, label: string, armedLabel: string) {
    const isArmed = armed?.domain === domain;
    const press = () => {
      setArmed(isArmed ? null : { domain });
      if (isArmed) onForget(domain);
    };
    return (
      <div className="flex shrink-0 justify-end gap-1">
        <Button variant={isArmed ? 'danger' : 'ghost'} size="sm" onClick={press}>
          {isArmed ? armedLabel : label}
        </Button>
        {isArmed && (
          <Button variant="ghost" size="sm" onClick={() => setArmed(null)}>
            Keep
          </Button>
        )}
      </div>
    );
  }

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
            {!isForgetting && forgetButtons(domain, 'Forget', 'Forget')}
          </SiteRow>
        ))}
      </SiteSection>
      {sites.some(({ isForgetting }) => !isForgetting) && forgetButtons(null, 'Forget all', 'Forget every site')}
    </div>
  );
}
