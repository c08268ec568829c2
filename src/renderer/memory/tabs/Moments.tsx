/*
 * Lists remembered conversations as cards with time, app, both sides of the exchange and the tools
 * used. The moments come from the parent and keep the order they arrive in.
 */
import type { MemoryEpisode } from '@common/memory/memoryRecords';
import { withoutFactId } from '@common/memory/toldFacts';
import { EmptyNote } from '../EmptyNote';
import { CardList, Details, MemoryCard, Tag, withApp } from '../MemoryCard';
import { formatDateTime } from '../memoryDates';
import { matching } from '../search';

export function Moments({ moments, searchText }: { moments: MemoryEpisode[]; searchText: string }) {
  // Tool names are not searched, so a word found just in a tag gives no match.
  const shown = matching(moments, searchText, ({ userText, pavuText, appName }) => [userText, pavuText, appName]);
  if (shown.length === 0) {
    return <EmptyNote>No moments yet. Every conversation with Pavu is remembered here.</EmptyNote>;
  }
  // Tool entries lose their fact id before they go into the Set, so entries differing in that id
  // alone become one tag. The order matters: removing the ids afterwards could leave repeated
  // tags, and with them duplicate React keys.
  return (
    <CardList>
      {shown.map(({ id, occurredAt, appName, userText, pavuText, toolsUsed }) => (
        <MemoryCard key={id} kind="episode" itemId={id}>
          <Details>{withApp(formatDateTime(occurredAt), appName)}</Details>
          <p>
            <span className="text-pavu-text-tertiary">You: </span>
            {userText}
          </p>
          <p className="text-pavu-text-secondary">
            <span className="text-pavu-lilac">Pavu: </span>
            {pavuText}
          </p>
          {toolsUsed.length > 0 && (
            <Details>
              {[...new Set(toolsUsed.map(withoutFactId))].map((tool) => (
                <Tag key={tool}>{tool}</Tag>
              ))}
            </Details>
          )}
        </MemoryCard>
      ))}
    </CardList>
  );
}
