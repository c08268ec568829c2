import { validItems } from '@common/fieldSchemas';
import type { AgentStatus } from '@common/sparks/agentsState';
import { cloudJSONRequest, cloudWrite } from '@main/shell/cloud/cloudRequest';
import { z } from 'zod';

export interface SparkEventReport {
  sparkId: string;
  title: string;
  status: AgentStatus;
  question: string | null;
  summary: string | null;
  placeId?: string;
}

const phoneReplySchema = z.object({ sparkId: z.string(), text: z.string() });
export type PhoneReply = z.infer<typeof phoneReplySchema>;

const phoneTaskSchema = z.object({ id: z.string(), text: z.string() });
export type PhoneTask = z.infer<typeof phoneTaskSchema>;

export function sendSparkEvent(report: SparkEventReport): Promise<void> {
  return cloudWrite('/me/sparks/events', { method: 'POST', body: report });
}

export function fetchPhoneReplies(): Promise<PhoneReply[]> {
  return cloudJSONRequest('/me/sparks/replies', validItems(phoneReplySchema));
}

/** The cloud hands each task over once. */
export function fetchPhoneTasks(): Promise<PhoneTask[]> {
  return cloudJSONRequest('/me/tasks/pending', validItems(phoneTaskSchema));
}
