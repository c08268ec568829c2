/*
 * Lists saved procedures as cards with title, app and steps, narrowed by the parent's search text.
 * A blank search lets them all through.
 */
import type { MemoryProcedure } from '@common/memory/memoryRecords';
import { EmptyNote } from '../EmptyNote';
import { CardList, MemoryCard } from '../MemoryCard';
import { matching } from '../search';

export function Procedures({ procedures, searchText }: { procedures: MemoryProcedure[]; searchText: string }) {
  // Steps are one text, searched as a whole; its line breaks survive on screen because the card
  // keeps white space.
  const shown = matching(procedures, searchText, ({ title, steps, appName }) => [title, steps, appName]);
  if (shown.length === 0) {
    return <EmptyNote>No procedures yet. When Pavu completes a task for you, it saves how.</EmptyNote>;
  }
  return (
    <CardList>
      {shown.map(({ id, title, appName, steps }) => (
        <MemoryCard key={id} kind="procedure" itemId={id}>
          <p>
            <b className="font-semibold">{title}</b>
            {appName && <small className="ml-2 text-[11.5px] text-pavu-text-tertiary">{appName}</small>}
          </p>
          <p className="text-[12.5px] text-pavu-text-secondary">{steps}</p>
        </MemoryCard>
      ))}
    </CardList>
  );
}
