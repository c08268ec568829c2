/*
 * Puts together the system text and the tool list of a turn's request. The full and the lean
 * request share one list of sections, so their texts differ only in the drawing section. The lean
 * tools are cut from the full list, and a whisper reply without screen bypasses all of this.
 */
import { desktop } from '@platform/desktop';
import type { BrainToolSchema } from '../modelClient';
import * as prompts from '../prompts/prompts';
import { buildBrainToolSchemas } from '../tools/pavuTools';
import { leanExcludedTools } from '../tools/toolGroups';
import type { ConnectedAppsSource } from '../tools/turnToolkit';
import { loadToolsSchema } from './toolLoading';
import type { TurnOptions } from './turnInput';

export type TurnRequest = { system: string; tools: BrainToolSchema[]; isLean: boolean };

export function buildTurnRequest(options: TurnOptions, apps?: ConnectedAppsSource): TurnRequest {
  // Stays false although no tools are offered: only a request that carries loadToolsSchema is
  // marked lean.
  if (options.isLeanWhisper) return { system: prompts.whisperSystemPrompt, tools: [], isLean: false };
  const appTools = apps?.buildIntegrationToolSchemas({ surface: 'voice', allowOutward: true }) ?? [];
  return {
    system: buildSystemText(prompts.drawingPromptAddendum, options, apps),
    tools: buildBrainToolSchemas(options, appTools),
    isLean: false,
  };
}

/** For questions: without the long drawing addendum and the computer tools, which the brain can still ask for. */
export function buildLeanTurnRequest(options: TurnOptions, apps?: ConnectedAppsSource): TurnRequest {
  const full = buildTurnRequest(options, apps);
  // Passed on untouched, or the whisper reply would gain the long system prompt and a tool.
  if (options.isLeanWhisper) return full;
  // The exclusion goes by name over the finished list, so it reaches the connected apps' tools
  // too.
  return {
    system: buildSystemText(prompts.leanToolsNote, options, apps),
    tools: [...full.tools.filter(({ name }) => !leanExcludedTools.has(name)), loadToolsSchema],
    isLean: true,
  };
}

/** A feature is taught only while it can be used, so the brain never reaches for what the turn cannot honour. */
function buildSystemText(drawingSection: string, options: TurnOptions, apps?: ConnectedAppsSource): string {
  const connectedApps = apps?.connectedIntegrationNames() ?? [];
  const sections = [
    prompts.pavuSystemPrompt,
    drawingSection,
    options.expressiveVoice === 'fish' && prompts.fishVoicePromptAddendum,
    options.expressiveVoice === 'elevenlabs' && prompts.elevenLabsVoicePromptAddendum,
    !options.isComputerUseEnabled && prompts.computerUseDisabledPromptAddendum,
    options.areSparksEnabled && prompts.sparksPromptAddendum,
    options.isWhisperAvailable && prompts.whisperPromptAddendum,
    options.hasDesk && prompts.deskPromptAddendum,
    desktop().os === 'win32' && prompts.windowsPromptAddendum,
    connectedApps.length > 0 && apps?.integrationsPromptAddendum(connectedApps),
  ];
  // A section whose condition fails is false or undefined and drops out. Nothing is put between
  // the rest, so each text has to bring its own line breaks.
  return sections.filter(Boolean).join('');
}
