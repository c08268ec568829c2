/*
 * Writes a demonstration out as plain text for a model to read. A short heading is followed by the
 * events in their given order, each with its time since the start, and by remarks on long pauses.
 * What was typed into secret or doubtful fields is described without its content.
 */
import { formatClock, formatShortDate } from '@common/dates';
import { secondMs } from '@common/durations';
import { inApp } from '../memoryBlock';
import type { ClickEvent, Demonstration, DemonstrationEvent, TypedEvent } from './demonstration';

const notableWaitMs = 4 * secondMs;
/** The actions that can set something going which the user then waits for. */
const kindsWaitedAfter: DemonstrationEvent['kind'][] = ['click', 'shortcut', 'key'];

export function wholeSeconds(durationMs: number): number {
  return Math.round(durationMs / secondMs);
}

/** The demonstration as the compiler reads it: one timed line for each event. */
export function formatDemonstrationLog({ startedAt, endedAt, titleHint, events }: Demonstration): string {
  const eventLines = events.flatMap((event, index) => {
    const time = formatTime(startedAt, event.at);
    // A remark about waiting carries the time of the event it follows, which is when the wait
    // began.
    return [describeEvent(event), ...describeWait(event, events.slice(index + 1))].map((line) => `${time} ${line}`);
  });
  return [
    `recorded ${formatShortDate(startedAt)}, ${wholeSeconds(endedAt - startedAt)} seconds`,
    ...(titleHint ? [`the user called it: "${titleHint}"`] : []),
    '',
    eventLines.join('\n') || '(nothing was done)',
  ].join('\n');
}

function formatTime(startedAt: number, at: number): string {
  // An event stamped just before the start shows as zero and not as a negative time.
  return formatClock(Math.max(0, wholeSeconds(at - startedAt)));
}

function describeWait(event: DemonstrationEvent, later: DemonstrationEvent[]): string[] {
  // Speech does not end a wait, but any other event does, including a switch of app. After a click
  // at 2000 ms, words at 4000 and typing at 7000, the wait is 5000 ms, which is over the limit and
  // noted as 5 seconds. The last action has nothing after it and so no wait.
  const nextAction = later.find(({ kind }) => kind !== 'said');
  const waitMs = nextAction && kindsWaitedAfter.includes(event.kind) ? nextAction.at - event.at : 0;
  return waitMs >= notableWaitMs ? [`(waited ${wholeSeconds(waitMs)} seconds before the next action)`] : [];
}

function describeEvent(event: DemonstrationEvent): string {
  // There is no default case, so under strict type checks a new kind of event does not compile
  // until it is described here.
  switch (event.kind) {
    case 'click':
      return describeClick(event);
    case 'typed':
      return describeTyping(event);
    case 'shortcut':
      return `pressed ${event.keys}${inApp(event.appName)}`;
    case 'key':
      return `pressed ${event.key}${event.count > 1 ? ` ${event.count} times` : ''}${inApp(event.appName)}`;
    case 'scroll':
      return `scrolled ${event.direction}${inApp(event.appName)}`;
    case 'app':
      return `switched to ${event.appName}`;
    case 'said':
      return `the user said: "${event.text}"`;
  }
}

function describeClick({ clicks, button, target, modifiers, appName, nearby, captureIndex }: ClickEvent): string {
  // Used only for single clicks: two or more are called a double-click whichever button was
  // pressed.
  const singleClick = button === 'right' ? 'right-click' : 'click';
  return [
    clicks > 1 ? 'double-click' : singleClick,
    target ? ` on "${target}"` : ' on something without text (an icon or empty area)',
    modifiers.length > 0 ? ` with ${modifiers.join('+')} held` : '',
    inApp(appName),
    nearby.length > 0 ? `; nearby text: ${nearby.map((text) => `"${text}"`).join(', ')}` : '',
    captureIndex === null ? '' : ` [screenshot ${captureIndex + 1}]`,
  ].join('');
}

function describeTyping({ isSecret, text, fieldLabel, fieldValue, appName }: TypedEvent): string {
  const intoField = fieldLabel ? ` into the "${fieldLabel}" field` : '';
  // Must stay ahead of the other cases. It returns without looking at the text or the field's
  // value, so neither can enter the log even if the event carries them.
  if (isSecret) return `typed a password${intoField || ' into a secure field'} (never recorded)`;
  // The value of the field is left out here as well, because it could reveal what was withheld.
  if (text === null) return `typed something${inApp(appName)} (not recorded, since it may have been a password)`;
  // Worth telling only when the field ended up different, as when "Ber" was typed and completed to
  // "Berlin".
  const outcome = fieldValue !== null && fieldValue !== text ? `; the field then read "${fieldValue}"` : '';
  return `typed "${text}"${intoField}${inApp(appName)}${outcome}`;
}
