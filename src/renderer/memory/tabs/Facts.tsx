/*
 * Lists the current facts and, with history switched on, the retired ones under their own heading.
 * Current facts come from the parent's overview, while history is requested here. The same search
 * runs over both lists, and the empty note appears when neither has anything left.
 */
import { isBackdated, type MemoryFact } from '@common/memory/memoryRecords';
import { useCallback } from 'react';
import { EmptyNote } from '../EmptyNote';
import { CardList, Details, MemoryCard, Tag } from '../MemoryCard';
import { formatDate } from '../memoryDates';
import { matching } from '../search';
import { useMemoryRequest } from '../useMemoryRequest';

/**
 * One shared array, because useMemoryRequest has its fallback among its effect's dependencies: a
 * new [] at each render would start a new request each time.
 */
const noFacts: MemoryFact[] = [];

const textsOf = ({ statement, category, retiredReason }: MemoryFact) => [statement, category, retiredReason];

interface FactsProps {
  facts: MemoryFact[];
  searchText: string;
  isHistoryShown: boolean;
}

export function Facts({ facts, searchText, isHistoryShown }: FactsProps) {
  // The callback's identity changes with the switch, which triggers a new request. When off it
  // answers with the empty list without asking the bridge, and that answer clears the retired
  // facts from the screen.
  const loadHistory = useCallback(
    async () => (isHistoryShown ? pavu.getMemoryFactHistory() : noFacts),
    [isHistoryShown],
  );
  const current = matching(facts, searchText, textsOf);
  // Null before the first answer counts as empty, and so does a failed request, through the
  // fallback.
  const retired = matching(useMemoryRequest(loadHistory, noFacts) ?? noFacts, searchText, textsOf);

  if (current.length === 0 && retired.length === 0) {
    return (
      <EmptyNote>
        {isHistoryShown && searchText.trim()
          ? 'Nothing matches that search.'
          : 'No facts yet. Tell Pavu about yourself, or say “remember that…”.'}
      </EmptyNote>
    );
  }
  return (
    <>
      <FactList facts={current} />
      {retired.length > 0 && (
        <>
          <h2 className="mt-6 mb-2 px-1 text-[12px] font-semibold text-pavu-text-tertiary">No longer true</h2>
          <FactList facts={retired} />
        </>
      )}
    </>
  );
}

/**
 * Serves both lists; the strikethrough follows the fact's own validTo, not the list it is in.
 */
function FactList({ facts }: { facts: MemoryFact[] }) {
  return (
    <CardList>
      {facts.map((fact) => (
        <MemoryCard key={fact.id} kind="fact" itemId={fact.id}>
          <p>{fact.validTo === null ? fact.statement : <s className="text-pavu-text-secondary">{fact.statement}</s>}</p>
          <Details>
            <Tag>{fact.category}</Tag>
            {describeValidity(fact)}
          </Details>
        </MemoryCard>
      ))}
    </CardList>
  );
}

/**
 * A standing fact reads like 'since 3 Mar 2024 · learned 5 Apr 2024', the second part appearing
 * when isBackdated holds. A retired one reads like '3 Mar 2024 until 1 May 2024 · moved away'. The
 * filter drops a false or null part, so no separator is left dangling.
 */
function describeValidity(fact: MemoryFact): string {
  const { validFrom, validTo, retiredReason, createdAt } = fact;
  const parts =
    validTo === null
      ? [`since ${formatDate(validFrom)}`, isBackdated(fact) && `learned ${formatDate(createdAt)}`]
      : [`${formatDate(validFrom)} until ${formatDate(validTo)}`, retiredReason];
  return parts.filter(Boolean).join(' · ');
}
