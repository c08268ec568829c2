import { secondMs } from '@common/durations';
import { Timer } from '@main/shell/timing';
import { lookingTools, quietTools, steppedTools } from '../tools/toolGroups';
import type { TurnSpeech } from './turnSpeech';

const leadInLines = {
  acting: ['on it.', 'sure, one sec.'],
  looking: ['let me look.', 'one sec, looking.'],
  spark: ['one sec.', 'let me set that up.'],
} as const;

const progressLines = ['still on it.', 'still going.', 'working on it.', 'one more step.'] as const;
const progressSilenceMs = 12 * secondMs;

function lineAt(lines: readonly [string, ...string[]], counter: number): string {
  return lines[counter % lines.length] ?? lines[0];
}

/** What Pavu says when the brain reaches for its tools without a word. The lines take turns. */
export class LeadIns {
  private leadInCounter = 0;

  leadInFor(toolNames: string[]): string | null {
    if (toolNames.some((name) => steppedTools.has(name)) || toolNames.every((name) => quietTools.has(name)))
      return null;
    return lineAt(leadInLines[leadInKind(toolNames)], this.leadInCounter++);
  }
}

function leadInKind(toolNames: string[]): keyof typeof leadInLines {
  if (toolNames.includes('start_background_agent')) return 'spark';
  return toolNames.every((name) => lookingTools.has(name)) ? 'looking' : 'acting';
}

/** Says a short line whenever Pavu has been working in silence for too long. Stop the timer when the turn ends. */
export function startProgressLines(speech: TurnSpeech, isWorking: () => boolean): Timer {
  const ticker = new Timer();
  let progressCounter = 0;
  ticker.repeat(secondMs, () => {
    const quietMs = Date.now() - speech.lastSpokenAt;
    if (quietMs < progressSilenceMs || !isWorking()) return;
    const line = lineAt(progressLines, progressCounter++);
    console.log(`🗣️ Quiet for ${Math.round(quietMs / secondMs)}s while acting; saying "${line}"`);
    speech.interject(line);
  });
  return ticker;
}
