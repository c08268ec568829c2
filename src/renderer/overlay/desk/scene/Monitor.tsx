/*
 * Draws the monitor: a screen whose content monitorContentOf chooses, a caption that puts the mood
 * into words, and whatever the parent sticks on the frame. The choice depends on the clock,
 * because a finished task's last output is held for a while, and no prop changes when that time is
 * up. A timer therefore renders the monitor once more at that moment.
 */
import { type ReactNode, useEffect, useReducer } from 'react';
import { siteOf } from '../addresses';
import { Dot } from '../Dot';
import type { DeskStanding } from '../deskStanding';
import { type MonitorContent, monitorContentOf, resultHeldUntil } from './monitorContent';
import { BootScreen, EditorScreen, QuietScreen, ReaderScreen, RestScreen, TerminalScreen } from './screens';

interface MonitorProps {
  standing: DeskStanding;
  screen: string | null;
  /** What is stuck on its frame. */
  children: ReactNode;
}

export function Monitor({ standing, screen, children }: MonitorProps) {
  const { mood, desk, isDeskOnline, finished } = standing;
  useRedrawAt(resultHeldUntil(standing));

  const lines = desk?.terminal ?? [];
  const site = siteOf(desk?.screenUrl ?? null);
  // A held result gets no site badge, since the mood is idle by then, even if the browser's
  // picture is still up.
  const isBrowsing = (mood === 'working' || mood === 'waiting') && desk?.screenMode === 'browser';
  // Each render creates an element for every content, but only the one looked up below is mounted.
  const screens: Record<MonitorContent, ReactNode> = {
    boot: <BootScreen isDeskOnline={isDeskOnline} />,
    rest: <RestScreen lastTask={finished[0]} />,
    terminal: <TerminalScreen lines={lines} />,
    reader: <ReaderScreen lines={lines} />,
    editor: <EditorScreen lines={lines} />,
    picture: screen && (
      <img
        src={screen}
        alt={site ? `Pavu's Desk browser on ${site}` : "Pavu's Desk browser"}
        draggable={false}
        className="size-full object-cover object-top"
      />
    ),
    off: <QuietScreen>The screen is off while it sleeps</QuietScreen>,
    blank: <QuietScreen>Nothing on screen yet</QuietScreen>,
  };

  return (
    <div className="desk-monitor">
      <div className="desk-monitor-frame">
        <div className="desk-screen relative h-58 overflow-hidden rounded-lg bg-[#05060c]">
          {screens[monitorContentOf(standing, screen !== null, Date.now())]}
          {isBrowsing && site && (
            <span className="absolute top-1.5 left-1.5 max-w-3/5 truncate rounded-full bg-black/70 px-2 text-[10px] leading-4.5">
              {site}
            </span>
          )}
        </div>
        <p className="flex h-7.5 items-center justify-center gap-2 px-3 text-[11.5px] text-pavu-text-secondary">
          <Caption standing={standing} />
        </p>
      </div>
      <div className="desk-stand" />
      <div className="desk-foot" />
      {children}
    </div>
  );
}

/**
 * Past the early returns, working and waking are left. The Desk's own activity shows only while it
 * works on a current task, with "Working" in place of an empty one; otherwise the words depend on
 * whether the Desk is online.
 */
function Caption({ standing: { mood, desk, current, isDeskOnline } }: { standing: DeskStanding }) {
  if (mood === 'asleep') return 'Asleep';
  if (mood === 'idle') return 'Idle';
  if (mood === 'waiting') {
    return (
      <>
        <Dot tone="amber" />
        <span className="text-pavu-amber">Waiting for your answer</span>
      </>
    );
  }
  const starting = isDeskOnline ? 'Starting your task' : 'Waking up';
  return (
    <>
      <Dot tone="blue" isPulsing />
      <span className="truncate">{mood === 'working' && current ? desk?.activity || 'Working' : starting}</span>
    </>
  );
}

/**
 * The reducer is a mere counter: each dispatch gives a new number, which makes React render again.
 */
function useRedrawAt(timeMs: number): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // The extra millisecond aims the redraw past the limit, where the result no longer counts as
  // held. The cleanup drops the old timer when the time changes or the monitor goes away.
  useEffect(() => {
    // A time that has passed redraws too: it may have gone by while the box was folded away.
    const timer = setTimeout(redraw, Math.max(0, timeMs - Date.now()) + 1);
    return () => clearTimeout(timer);
  }, [timeMs]);
}
