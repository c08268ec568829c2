import { desktop } from '@platform/desktop';
import type { BrainToolSchema } from '../modelClient';
import { computerUseDisabledPromptAddendum, deskPromptAddendum, drawingPromptAddendum, elevenLabsVoicePromptAddendum, fishVoicePromptAddendum, leanToolsNote, pavuSystemPrompt, sparksPromptAddendum, whisperPromptAddendum, whisperSystemPrompt, windowsPromptAddendum } from '../prompts/prompts';
import { buildBrainToolSchemas } from '../tools/pavuTools';
import { leanExcludedTools } from '../tools/toolGroups';
import type { ConnectedAppsSource } from '../tools/turnToolkit';
import { loadToolsSchema } from './toolLoading';
import type { TurnOptions } from './turnInput';

export type TurnRequest = { system: string; tools: BrainToolSchema[]; isLean: boolean };

export function buildTurnRequest(options: TurnOptions, apps?: ConnectedAppsSource): TurnRequest {
  if (options.isLeanWhisper) return { system: whisperSystemPrompt, tools: [], isLean: false };
  const appTools = apps?.buildIntegrationToolSchemas({ surface: 'voice', allowOutward: true }) ?? [];
  return {
    system: buildSystemText(drawingPromptAddendum, options, apps),
    tools: buildBrainToolSchemas(options, appTools),
    isLean: false,
  };
}

/** For questions: without the long drawing addendum and the computer tools, which the brain can still ask for. */
export function buildLeanTurnRequest(options: TurnOptions, apps?: ConnectedAppsSource): TurnRequest {
  const full = buildTurnRequest(options, apps);
  if (options.isLeanWhisper) return full;
  return {
    system: buildSystemText(leanToolsNote, options, apps),
    tools: [...full.tools.filter(({ name }) => !leanExcludedTools.has(name)), loadToolsSchema],
    isLean: true,
  };
}

/** A feature is taught only while it can be used, so the brain never reaches for what the turn cannot honour. */
function buildSystemText(drawingSection: string, options: TurnOptions, apps?: ConnectedAppsSource): string {
  const connectedApps = apps?.connectedIntegrationNames() ?? [];
  const sections = [
    pavuSystemPrompt,
    drawingSection,
    options.expressiveVoice === 'fish' && fishVoicePromptAddendum,
    options.expressiveVoice === 'elevenlabs' && elevenLabsVoicePromptAddendum,
    !options.isComputerUseEnabled && computerUseDisabledPromptAddendum,
    options.areSparksEnabled && sparksPromptAddendum,
    options.isWhisperAvailable && whisperPromptAddendum,
    options.hasDesk && deskPromptAddendum,
    desktop().os === 'win32' && windowsPromptAddendum,
    connectedApps.length > 0 && apps?.integrationsPromptAddendum(connectedApps),
  ];
  return sections.filter(Boolean).join('');
}
