import { integrationName } from '@common/integrations/integrationCatalog';
import { shorten } from '@common/text';
import type { IntegrationTool } from './integrationsApi';

const maximumDetails = 3;
const wordingPreviewLength = 120;
const valuePreviewLength = 60;

const wordingArgumentNames = ['text', 'message', 'body', 'caption', 'comment', 'content'];

/** The arguments that tell what a call does, the most telling first. */
const telltaleArgumentNames = [
  'to',
  'recipient_email',
  'recipient',
  'recipients',
  'channel',
  'phone_number',
  'attendees',
  'subject',
  'title',
  'summary',
  ...wordingArgumentNames,
];

/** One line on what a call would do: what the user reads before saying yes. */
export function describeCall(tool: IntegrationTool, toolArguments: Record<string, unknown>): string {
  const details = telltaleArgumentNames
    .filter((name) => (toolArguments[name] ?? '') !== '')
    .slice(0, maximumDetails)
    .map((name) => `${name.replaceAll('_', ' ')}: ${previewArgument(name, toolArguments[name])}`);
  const action = `${integrationName(tool.integrationId)} · ${tool.name}`;
  return details.length > 0 ? `${action} — ${details.join(', ')}` : action;
}

function previewArgument(name: string, value: unknown): string {
  return wordingArgumentNames.includes(name)
    ? `"${previewValue(value, wordingPreviewLength)}"`
    : previewValue(value, valuePreviewLength);
}

function previewValue(value: unknown, length: number): string {
  const items: unknown[] = Array.isArray(value) ? value : [value];
  const text = items.map((item) => (typeof item === 'string' ? item : JSON.stringify(item))).join(', ');
  return shorten(text, length);
}
