import { desktop } from '@platform/desktop';
import { type AgentEnvironment, describeAgentEnvironment } from './agentEnvironment';
import backgroundAgentSystemPrompt from './base.md?raw';
import webUnavailablePromptAddendum from './webUnavailable.md?raw';
import windowsAgentPromptAddendum from './windows.md?raw';

export function buildAgentSystemText(environment: AgentEnvironment): string {
  const paragraphs = [backgroundAgentSystemPrompt];
  if (desktop().os === 'win32') paragraphs.push(windowsAgentPromptAddendum);
  if (environment.permissions.web && !environment.isWebAvailable) paragraphs.push(webUnavailablePromptAddendum);
  paragraphs.push(describeAgentEnvironment(environment));
  return paragraphs.map((paragraph) => paragraph.trim()).join('\n\n');
}
