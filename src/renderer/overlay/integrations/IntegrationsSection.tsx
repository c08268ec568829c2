/*
 * Lists the integration catalog in two groups, connected apps first, under a search field. The
 * search text is the one piece of local state; both groups are worked out again on each render
 * from the catalog and the companion state. An app therefore changes group as soon as a state with
 * its new status arrives. The groups hand each entry, with its status, to a row.
 */
import { type IntegrationEntry, integrationCatalog } from '@common/integrations/integrationCatalog';
import type { IntegrationsState } from '@common/integrations/integrationsState';
import { useState } from 'react';
import { GlassCard } from '../controlCenter/blocks/GlassCard';
import { GroupLabel } from '../controlCenter/blocks/labels';
import { SearchField } from '../controlCenter/blocks/SearchField';
import { SectionHeading } from '../controlCenter/blocks/SectionHeading';
import type { SectionProps } from '../controlCenter/viewProps';
import { IntegrationRow } from './IntegrationRow';

export function IntegrationsSection({ companionState }: SectionProps) {
  const { statuses } = companionState.integrations;
  const [searchText, setSearchText] = useState('');
  // The field keeps the raw text, so a space can be typed between words; the trimmed text serves
  // the matching and the "No app matches" line. A blank search matches every app.
  const sought = searchText.trim();
  // Name and description are searched as one lowercased text, so a search may run across both:
  // "mail read" would find an app named "Mail" that is described as "Reads your inbox".
  const matches = integrationCatalog.filter(({ name, description }) =>
    `${name} ${description}`.toLowerCase().includes(sought.toLowerCase()),
  );
  // Each catalog id needs an entry in statuses, since reading isConnected from a missing one would
  // throw.
  const connected = matches.filter(({ id }) => statuses[id].isConnected);
  // The exact opposite of the filter above, so each match lands in one group and keeps its catalog
  // order.
  const others = matches.filter(({ id }) => !statuses[id].isConnected);

  // The second label looks at the connected apps left after the search. If the search hides them
  // all, "More apps" becomes "Available".
  return (
    <>
      <SectionHeading
        eyebrow="Integrations"
        title="Apps Pavu can reach into"
        subtitle="Ask about your inbox, your day or a Slack thread, or send a spark to work across them. Pavu always shows you a message before it goes out."
      />
      <div className="space-y-5">
        <SearchField hint="Search integrations" value={searchText} onChange={setSearchText} />
        <AppGroup label="Connected" entries={connected} statuses={statuses} />
        <AppGroup label={connected.length > 0 ? 'More apps' : 'Available'} entries={others} statuses={statuses} />
        {matches.length === 0 && (
          <p role="status" className="wrap-anywhere py-6 text-center text-[13px] text-pavu-text-secondary">
            No app matches "{sought}".
          </p>
        )}
        <p className="text-[12px] text-pavu-text-tertiary leading-[18px]">
          Connections belong to your Pavu account, so they follow you to any Mac you sign in on. Sparks send, post or
          delete only when you turn on Outward actions in Settings → Sparks.
        </p>
      </div>
    </>
  );
}

/**
 * An empty group draws nothing at all, which spares the section a heading over an empty card.
 */
function AppGroup({ label, entries, statuses }: IntegrationsState & { label: string; entries: IntegrationEntry[] }) {
  if (entries.length === 0) return null;
  return (
    <section>
      <GroupLabel>{label}</GroupLabel>
      <GlassCard className="rounded-2xl">
        <ul className="divide-y divide-white/6">
          {entries.map((entry) => (
            <IntegrationRow key={entry.id} entry={entry} status={statuses[entry.id]} />
          ))}
        </ul>
      </GlassCard>
    </section>
  );
}
