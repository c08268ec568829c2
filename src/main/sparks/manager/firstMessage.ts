import { formatNowLine } from '@common/dates';
import { errorMessage } from '@common/errors';
import type { Place } from '@common/places/place';
import type { AgentScreenContext } from '@common/sparks/agentDetail';
import { type ContentBlock, imageBlock, jpegImage, textBlock } from '@main/brain/messages';
import { labelForCapture } from '@main/brain/turn/openingMessage';
import { formatMemoryContext } from '@main/memory/memoryBlock';
import type { MemoryStore } from '@main/memory/memoryStore';
import { formatPlacesBlock } from '@main/places/placesBlock';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import { within } from '@main/shell/timing';
import type { AgentRecord } from '../store/agentRecord';

const recallBudgetMs = 1500;

interface Surroundings {
  screenshot: ScreenCapture | null;
  memoryContext: string;
  places: readonly Place[];
}

/** The memory block for a new spark; empty when there is nothing, or nothing in time. */
export async function recallForTask(memoryStore: MemoryStore | null, task: string): Promise<string> {
  try {
    const recalled = memoryStore && (await within(recallBudgetMs, memoryStore.recall(task), null));
    return recalled ? formatMemoryContext(recalled) : '';
  } catch (error) {
    console.warn('⚠️ Spark memory recall failed:', errorMessage(error));
    return '';
  }
}

export function buildFirstMessageContent(record: AgentRecord, surroundings: Surroundings): ContentBlock[] {
  const { screenshot, memoryContext, places } = surroundings;
  const texts = [
    record.context && describeContext(record.context),
    memoryContext || formatNowLine(),
    describePlaces(places, record.placeId),
    describeRole(record.role),
    `your task:\n${record.task}`,
  ];
  return [
    ...(screenshot ? screenshotBlocks(screenshot) : []),
    ...texts.flatMap((text) => (text ? textBlock(text) : [])),
  ];
}

function screenshotBlocks(screenshot: ScreenCapture): ContentBlock[] {
  const label = labelForCapture({ ...screenshot, screenNumber: 1 });
  return [
    imageBlock(jpegImage(screenshot.imageData)),
    textBlock(`${label}. this is what the user was looking at when they sent you.`),
  ];
}

function describeContext({ appName, windowTitle, browserTab }: AgentScreenContext): string | null {
  const lines = [
    appName && `frontmost app: ${appName}`,
    windowTitle && `window: ${windowTitle}`,
    browserTab && `browser tab: ${browserTab.title ? `${browserTab.title} ` : ''}${browserTab.url}`,
  ].filter(Boolean);
  return lines.length > 0 ? ['<screen_context>', ...lines, '</screen_context>'].join('\n') : null;
}

function describePlaces(places: readonly Place[], placeId: string | null): string | null {
  if (places.length === 0) return null;
  const home = places.find(({ id }) => id === placeId);
  const origin = home ? `\nthe user sent you from the place "${home.name}": your work belongs there.` : '';
  return formatPlacesBlock(places) + origin;
}

function describeRole(role: string | null): string {
  return role
    ? `your role: ${role.toLowerCase()} (that's what the user sees you as).`
    : 'you have no role name yet: give yourself one with the role field of your first report_progress call.';
}
