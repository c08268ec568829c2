import { errorMessage } from '@common/errors';
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentEvent } from '@common/sparks/agentsState';
import { useEffect } from 'react';
import { create } from 'zustand';

const refreshDelayMs = 60;

interface AgentDetails {
  detailsById: ReadonlyMap<string, AgentDetail>;
  streamingTextById: ReadonlyMap<string, string>;
}

export const useAgentDetailStore = create<AgentDetails>(() => ({
  detailsById: new Map(),
  streamingTextById: new Map(),
}));

/** How many components show each spark in full. */
const watchedAgentIds = new Map<string, number>();
const refreshTimers = new Map<string, ReturnType<typeof setTimeout>>();
let hasStartedEventSync = false;

/** The spark's full record, kept fresh while the component is shown. */
export function useAgentDetail(agentId: string): AgentDetail | null {
  useEffect(() => watchAgent(agentId), [agentId]);
  return useAgentDetailStore(({ detailsById }) => detailsById.get(agentId) ?? null);
}

/** Apart from the detail, so that a streamed word renders neither the header nor the list. */
export function useStreamingText(agentId: string): string {
  return useAgentDetailStore(({ streamingTextById }) => streamingTextById.get(agentId) ?? '');
}

/** Follows the spark until the returned function is called. */
export function watchAgent(agentId: string): () => void {
  startAgentEventSync();
  countWatchers(agentId, 1);
  refreshDetail(agentId);
  return () => countWatchers(agentId, -1);
}

function countWatchers(agentId: string, change: number): void {
  const count = (watchedAgentIds.get(agentId) ?? 0) + change;
  if (count > 0) watchedAgentIds.set(agentId, count);
  else watchedAgentIds.delete(agentId);
}

function startAgentEventSync(): void {
  if (!hasStartedEventSync) pavu.onAgentEvent(handleAgentEvent);
  hasStartedEventSync = true;
}

function handleAgentEvent(event: AgentEvent): void {
  const { agentId } = event;
  // Watched or not: a chat that the user deletes is gone from the view before this event comes.
  if (event.type === 'removed') setDetail(agentId, null);
  if (!watchedAgentIds.has(agentId)) return;
  if (event.type === 'textDelta') appendStreamingText(agentId, event.text);
  if (event.type === 'changed') refreshDetail(agentId);
}

/** The delay does not slide: a spark that changes all the time still gets its refreshes. */
function refreshDetail(agentId: string): void {
  if (refreshTimers.has(agentId)) return;
  const timer = setTimeout(() => {
    refreshTimers.delete(agentId);
    pavu.getAgentDetail(agentId).then(
      (detail) => setDetail(agentId, detail),
      (error) => console.warn('⚠️ Could not load a spark:', errorMessage(error)),
    );
  }, refreshDelayMs);
  refreshTimers.set(agentId, timer);
}

/** Events and replies arrive in order, so a detail holds every word that was streamed before it. */
function setDetail(agentId: string, detail: AgentDetail | null): void {
  useAgentDetailStore.setState(({ detailsById, streamingTextById }) => ({
    detailsById: withEntry(detailsById, agentId, detail),
    streamingTextById: withEntry(streamingTextById, agentId, detail?.streamingText ?? null),
  }));
}

function appendStreamingText(agentId: string, text: string): void {
  useAgentDetailStore.setState(({ streamingTextById }) => ({
    streamingTextById: withEntry(streamingTextById, agentId, (streamingTextById.get(agentId) ?? '') + text),
  }));
}

function withEntry<Value>(map: ReadonlyMap<string, Value>, key: string, value: Value | null): Map<string, Value> {
  const copy = new Map(map);
  if (value === null) copy.delete(key);
  else copy.set(key, value);
  return copy;
}
