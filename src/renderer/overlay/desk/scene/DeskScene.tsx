/*
 * Lays out the room from one DeskStanding, dealing its mood, approvals, tasks and finished work
 * out to the parts. Nothing here holds state: clicks go up through the callbacks in the props. The
 * mood also lands in a data attribute on the room and chooses how the orb looks.
 */
import type { DeskTask } from '@common/desk/deskTask';
import { AmbientOrb } from '@renderer/shared/orb/AmbientOrb';
import type { OrbMood } from '@renderer/shared/orb/orbPalette';
import clsx from 'clsx';
import type { DeskMood, DeskStanding } from '../deskStanding';
import { Monitor } from './Monitor';
import { Notes } from './Notes';
import { Pile } from './Pile';
import { Tray } from './Tray';

const orbSize = 1.15;

/**
 * The Record type makes a DeskMood without an entry a type error.
 */
const orbMoods: Record<DeskMood, OrbMood> = {
  waiting: 'listening',
  working: 'thinking',
  waking: 'thinking',
  asleep: 'resting',
  idle: 'resting',
};

interface DeskSceneProps {
  standing: DeskStanding;
  /** The latest picture of the Desk's browser. */
  screen: string | null;
  /**
   * When false, a still shape takes the place of the animated orb.
   */
  isAnimated: boolean;
  /** Steps back, to stay in view beside a sheet. */
  isShifted: boolean;
  onOpenApproval(approvalId: string): void;
  onOpenTray(): void;
  onOpenPile(): void;
  onStop(task: DeskTask): void;
}

/** The room: a monitor with notes on it, the pile of work, the tray of what is finished, and Pavu beside them. */
export function DeskScene(props: DeskSceneProps) {
  const { standing, screen, isAnimated, isShifted, onOpenApproval, onOpenTray, onOpenPile, onStop } = props;
  // The notes go in as the monitor's children, so they sit inside its element. A shifted room
  // shrinks to 68 percent around a point on its left edge, and glides there only if the user has
  // not asked for reduced motion.
  return (
    <div
      data-mood={standing.mood}
      className={clsx(
        'desk-room absolute inset-0 origin-[0_62%] duration-300 motion-safe:transition-transform',
        isShifted && 'translate-x-3.5 scale-68',
      )}
    >
      <div className="desk-light" />
      <div className="desk-top" />
      <Monitor standing={standing} screen={screen}>
        <Notes approvals={standing.approvals} onOpen={onOpenApproval} />
      </Monitor>
      <RestingOrb mood={standing.mood} isAnimated={isAnimated} />
      <Pile tasks={standing.onDesk} isDeskOnline={standing.isDeskOnline} onOpen={onOpenPile} onStop={onStop} />
      <Tray count={standing.finished.length} onOpen={onOpenTray} />
    </div>
  );
}

/**
 * Clicks pass through the orb to what lies under it. Asleep and idle share the resting mood, so
 * the fading here is what tells them apart.
 */
function RestingOrb({ mood, isAnimated }: { mood: DeskMood; isAnimated: boolean }) {
  return (
    <div
      className={clsx(
        'pointer-events-none absolute top-[calc(var(--desk-line)-96px)] left-[calc(50%+178px)] flex size-33 items-center justify-center transition duration-700',
        mood === 'asleep' && 'opacity-45 saturate-40',
      )}
    >
      <div className="absolute bottom-1 h-4 w-22 bg-radial-[closest-side] from-black/60 to-transparent" />
      {isAnimated ? <AmbientOrb mood={orbMoods[mood]} size={orbSize} /> : <div className="desk-still-orb size-full" />}
    </div>
  );
}
