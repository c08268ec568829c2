import { integrationName } from '@common/integrations/integrationCatalog';
import { collapseWhitespace, truncate } from '@common/text';
import type { IntegrationTool } from './integrationsApi';
import { recipientsOf } from './recipients';

const maximumDetails = 3;
const wordingPreviewLength = 120;
const valuePreviewLength = 60;

const wordingArgumentNames = ['text', 'message', 'body', 'caption', 'comment', 'content'];

/** Beside its recipients, the arguments that tell what a call does, the most telling first. */
const telltaleArgumentNames = ['subject', 'title', 'summary', ...wordingArgumentNames];

/** One line on what a call would do: what the user reads before saying yes. No recipient is cut or left out. */
export function describeCall(tool: IntegrationTool, toolArguments: Record<string, unknown>): string {
  const recipients = recipientsOf(toolArguments).map(({ name, value }) => `${name}: ${oneLine(value)}`);
  const previews = telltaleArgumentNames
    .filter((name) => (toolArguments[name] ?? '') !== '')
    .slice(0, maximumDetails)
    .map((name) => `${name}: ${previewArgument(name, toolArguments[name])}`);
  const details = [...recipients, ...previews];
  const action = `${integrationName(tool.integrationId)} · ${tool.name}`;
  return details.length > 0 ? `${action} — ${details.join(', ')}` : action;
}

function previewArgument(name: string, value: unknown): string {
  return wordingArgumentNames.includes(name)
    ? `"${truncate(oneLine(value), wordingPreviewLength)}"`
    : truncate(oneLine(value), valuePreviewLength);
}

function oneLine(value: unknown): string {
  const items: unknown[] = Array.isArray(value) ? value : [value];
  return collapseWhitespace(items.map((item) => (typeof item === 'string' ? item : JSON.stringify(item))).join(', '));
}
