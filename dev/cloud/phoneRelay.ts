/*
 * Passes messages between a computer and its user's phone. The computer posts spark events and
 * collects replies and tasks, which leave their queue as they are handed over.
 */
import { agentStatuses } from '@common/sparks/agentsState';
import type { PhoneReply, PhoneTask } from '@main/sparks/relay/relayApi';
import { z } from 'zod';
import type { UserState } from './frame/cloudStore';
import { readBody, reply } from './frame/replies';
import type { RouteGroup } from './frame/routeGroup';

const maximumKeptEvents = 500;

const sparkEvent = z.strictObject({
  sparkId: z.string().min(1),
  title: z.string().max(300),
  status: z.enum(agentStatuses),
  question: z.string().max(2000).nullable(),
  summary: z.string().max(2000).nullable(),
  placeId: z.string().min(1).optional(),
});

interface Phone {
  /** What the computer has reported, oldest first. */
  events: z.infer<typeof sparkEvent>[];
  /** Typed on the phone and not yet collected. A test plays the phone by adding to these two. */
  replies: PhoneReply[];
  tasks: PhoneTask[];
}

export const phone: UserState<Phone> = { name: 'phone', initial: () => ({ events: [], replies: [], tasks: [] }) };

export function placesWithSparkAtWork({ events }: Phone): Set<string> {
  // A repeated key overwrites the earlier entry, so each spark counts by its last event: working
  // followed by another status no longer marks its place.
  const latestEvents = new Map(events.map((event) => [event.sparkId, event])).values();
  // An event without a place yields undefined, which the empty array drops.
  return new Set([...latestEvents].flatMap(({ status, placeId }) => (status === 'working' && placeId) || []));
}

export const phoneRelayRoutes: RouteGroup = ({ api, store }) => {
  api.post('/me/sparks/events', async (context) => {
    const { events } = store.of(phone, context.var.user.id);
    // push returns the new length, so the 501st event pushes out the oldest.
    if (events.push(await readBody(context, sparkEvent)) > maximumKeptEvents) events.shift();
    return reply({ accepted: true });
  });
  // splice(0) empties the queue and returns what it held, so each reply is handed over once.
  api.get('/me/sparks/replies', (context) => reply(store.of(phone, context.var.user.id).replies.splice(0)));
  api.get('/me/tasks/pending', (context) => reply(store.of(phone, context.var.user.id).tasks.splice(0)));
};
