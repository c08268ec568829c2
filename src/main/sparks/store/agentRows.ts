/*
 * Translates between agent records and rows of the agents table. A write picks the columns of the
 * fields it was given and turns each value into text, a rounded number or JSON. A read goes the
 * other way: the selections alias each column to its field name, and a zod schema turns the
 * resulting row into a record. Both directions share one map from field to column.
 */
import type { SQLInputValue } from 'node:sqlite';
import { brainIds } from '@common/brain/brainState';
import { jsonText } from '@common/fieldSchemas';
import { isRecord } from '@common/json';
import { recordOf } from '@common/records';
import type { AgentScreenContext, AgentTimelineItem } from '@common/sparks/agentDetail';
import { type AgentPermissions, agentPermissionsSchema } from '@common/sparks/agentSettings';
import { agentStatuses } from '@common/sparks/agentsState';
import type { ConversationMessage } from '@main/brain/messages';
import { z } from 'zod';
import type { AgentRecord, ListedAgent, PendingQuestion } from './agentRecord';

/**
 * Keyed by every field of AgentRecord, so a field added there doesn't compile until it has a
 * column here. The conversation has a column but no record field, so record reads and writes leave
 * it alone.
 */
const columnsByField: Record<keyof AgentRecord, string> = {
  id: 'id',
  role: 'role',
  title: 'title',
  task: 'task',
  status: 'status',
  statusDetail: 'status_detail',
  currentStep: 'current_step',
  createdAt: 'created_at',
  updatedAt: 'updated_at',
  finishedAt: 'finished_at',
  workingMs: 'working_ms',
  workspacePath: 'workspace_path',
  permissions: 'permissions_json',
  onlyReadsPlaces: 'only_reads_places',
  context: 'context_json',
  brainKind: 'brain_kind',
  maxRuntimeMinutes: 'max_runtime_minutes',
  pendingQuestion: 'pending_question_json',
  hasUnseenUpdate: 'has_unseen',
  heardAt: 'heard_at',
  placeId: 'place_id',
  ownerId: 'owner_id',
};

/** Only this store writes these columns, so their JSON is trusted once it parses. Damage never fails a read. */
function storedJson<Value>(hasShape: (value: unknown) => boolean) {
  // Text that doesn't parse and JSON of the wrong outer shape both end as null. The fields inside
  // the value are not checked.
  return jsonText(z.custom<Value>(hasShape).nullable()).catch(null);
}

/**
 * An empty string fails the minimum length and is caught as null, so '' in the column reads as no
 * value.
 */
const nonEmptyText = z.string().min(1).nullable().catch(null);

/**
 * A permission is on only if the stored JSON says exactly true, so damaged JSON turns every switch
 * off. Null in only_reads_places, as in rows older than that column, reads as false. Fields
 * without a catch, such as status, still throw on a bad value.
 */
const listedAgentSchema = z.object({
  id: z.string(),
  role: nonEmptyText,
  title: z.string(),
  task: z.string(),
  status: z.enum(agentStatuses),
  statusDetail: z.string().nullable(),
  currentStep: z.string().nullable(),
  createdAt: z.number(),
  updatedAt: z.number(),
  finishedAt: z.number().nullable(),
  workingMs: z.number().catch(0),
  workspacePath: z.string(),
  permissions: storedJson<Partial<AgentPermissions>>(isRecord).transform((stored) =>
    recordOf(agentPermissionsSchema.keyof().options, (name) => stored?.[name] === true),
  ),
  onlyReadsPlaces: z
    .number()
    .nullable()
    .transform((flag) => flag === 1),
  brainKind: z.enum(brainIds),
  maxRuntimeMinutes: z.number(),
  pendingQuestion: storedJson<PendingQuestion>(isRecord),
  hasUnseenUpdate: z.number().transform((flag) => flag === 1),
  heardAt: z.number().nullable(),
  placeId: nonEmptyText,
  ownerId: nonEmptyText,
});

const agentRecordSchema = listedAgentSchema.extend({ context: storedJson<AgentScreenContext>(isRecord) });
const timelineItemSchema = storedJson<AgentTimelineItem>(isRecord);
const conversationSchema = storedJson<ConversationMessage[]>(Array.isArray);
const recordFields = agentRecordSchema.keyof().options;
const listedFields = listedAgentSchema.keyof().options;

/**
 * For statusDetail this gives "status_detail AS statusDetail", so the row already has the keys
 * that the schemas expect.
 */
function selectionOf(fields: (keyof AgentRecord)[]): string {
  return fields.map((field) => `${columnsByField[field]} AS ${field}`).join(', ');
}

export const recordSelection = selectionOf(recordFields);
export const listedSelection = selectionOf(listedFields);
export const listedColumns = listedFields.map((field) => columnsByField[field]);

export function readAgentRecord(row: unknown): AgentRecord {
  return agentRecordSchema.parse(row);
}

export function readListedAgent(row: unknown): ListedAgent {
  return listedAgentSchema.parse(row);
}

export function readTimelineItem(json: unknown): AgentTimelineItem | null {
  return timelineItemSchema.parse(json);
}

export function readConversation(json: unknown): ConversationMessage[] {
  return conversationSchema.parse(json) ?? [];
}

/** The columns of the fields that are present, and their values in the same order. */
export function columnValuesOf(fields: Partial<AgentRecord>): { columns: string[]; values: SQLInputValue[] } {
  // Undefined means "leave the column alone", while null is written: { role: undefined, placeId:
  // null } yields only place_id with null.
  const present = recordFields.filter((field) => fields[field] !== undefined);
  return {
    columns: present.map((field) => columnsByField[field]),
    values: present.map((field) => storedValueOf(fields[field] ?? null)),
  };
}

function storedValueOf(value: AgentRecord[keyof AgentRecord]): SQLInputValue {
  if (value === null || typeof value === 'string') return value;
  // Booleans become 1 or 0, since node:sqlite binds no booleans, and fractions are rounded: 1234.6
  // is stored as 1235.
  return typeof value === 'object' ? JSON.stringify(value) : Math.round(Number(value));
}
