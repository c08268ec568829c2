/*
 * Pins the spoken language that a call names and confirms it by its display name, so "te" is
 * answered with "Now listening for and replying in Telugu."
 */
import { spokenLanguageNames } from '@common/voice/spokenLanguages';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { pinSpokenLanguage } from '@main/voice/recognition/spokenLanguages';

export function setLanguage({ language }: ToolInput<'set_language'>): ToolResult {
  const name = spokenLanguageNames[language];
  pinSpokenLanguage(language);
  console.log(`🗣️ Language pinned: ${name}`);
  return { text: `Now listening for and replying in ${name}.` };
}
