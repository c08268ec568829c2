/*
 * Gives the renderer one set of icon components with a common look, whether the drawing comes from
 * lucide or is made here. Each drawing goes through `icon`, which hides it from screen readers,
 * keeps it from shrinking in a flex row and fixes a default size and stroke. The drawings made
 * here are constants that the exports read while the module loads, so they have to stand above
 * them. An export is named after its role rather than its picture, so one drawing may serve
 * several: `CloseIcon` and `HideIcon` are the same cross in different weights.
 */
import clsx from 'clsx';
import * as lucide from 'lucide-react';

export interface IconProps {
  /** In points. */
  size?: number;
  className?: string;
}

/** Icons are decoration: the control around one carries the accessible name. */
function icon(Drawing: lucide.LucideIcon, defaultSize = 12, strokeWidth = 2) {
  // Each call makes a new component type, so call `icon` at module level; inside a render, React
  // would remount the drawing every time. The stroke width is in units of the 24-unit drawing box
  // and scales with the size: 2 at size 12 gives a line of 1 point, and 3 at size 10 gives 1.25.
  return ({ size = defaultSize, className }: IconProps) => (
    <Drawing aria-hidden size={size} strokeWidth={strokeWidth} className={clsx('shrink-0', className)} />
  );
}

/**
 * `pathLength` redefines the outline as 60 units long, and a dash with its gap takes 2.6 + 3.4 =
 * 6, so exactly ten fit and no cut dash shows where the outline closes. The dot drops the
 * inherited stroke, which would otherwise widen it beyond its radius.
 */
const ScreenRecord = lucide.createLucideIcon('screen-record', [
  [
    'rect',
    { key: 'screen', x: '2', y: '4', width: '20', height: '16', rx: '3', pathLength: '60', strokeDasharray: '2.6 3.4' },
  ],
  ['circle', { key: 'dot', cx: '12', cy: '12', r: '3.5', fill: 'currentColor', stroke: 'none' }],
]);

/**
 * The triangle spans 10 to 15.4 across, not centred by its edges: its centre of mass, at about
 * 11.8, is what sits near the ring's centre.
 */
const PlayCircle = lucide.createLucideIcon('play-in-circle', [
  ['circle', { key: 'ring', cx: '12', cy: '12', r: '10' }],
  ['path', { key: 'play', d: 'M10 8.8v6.4l5.4-3.2z', fill: 'currentColor' }],
]);

/**
 * A dash and its gap take 3.6 + 4.4 = 8 of the 64 units, so the ring closes after exactly eight
 * dashes.
 */
const Orb = lucide.createLucideIcon('orb', [
  ['circle', { key: 'ring', cx: '12', cy: '12', r: '10', pathLength: '64', strokeDasharray: '3.6 4.4' }],
  ['circle', { key: 'orb', cx: '12', cy: '12', r: '4' }],
]);

/**
 * The links start just off the large circle's rim and end just short of the small ones, so moving
 * or resizing a circle means redrawing them.
 */
const Spark = lucide.createLucideIcon('spark', [
  ['circle', { key: 'orb', cx: '8', cy: '12', r: '5.5' }],
  ['circle', { key: 'upper', cx: '19.5', cy: '5', r: '2.3' }],
  ['circle', { key: 'lower', cx: '19.5', cy: '19', r: '2.3' }],
  ['path', { key: 'links', d: 'm12.8 9.1 4.6-2.8M12.8 14.9l4.6 2.8' }],
]);

const Notes = lucide.createLucideIcon('notes', [
  ['rect', { key: 'pad', x: '4', y: '4', width: '16', height: '18', rx: '2.5' }],
  ['path', { key: 'rings', d: 'M8.5 2v4M15.5 2v4' }],
  ['path', { key: 'lines', d: 'M8.5 12h7M8.5 16.5h4.5' }],
]);

const Whisper = lucide.createLucideIcon('whisper', [
  ['path', { key: 'bubble', d: 'M6 4h12a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3h-7l-5 4v-4a3 3 0 0 1-3-3V7a3 3 0 0 1 3-3z' }],
  ['path', { key: 'line', d: 'M8 10.5h8' }],
]);

export const ArrowLeftIcon = icon(lucide.ArrowLeft, 14);
export const ArrowRightIcon = icon(lucide.ArrowRight, 14);
export const BellIcon = icon(lucide.Bell);
export const BrainIcon = icon(lucide.Brain, 15);
export const CalendarIcon = icon(lucide.Calendar);
export const CheckIcon = icon(lucide.Check, 12, 2.4);
export const ChevronDownIcon = icon(lucide.ChevronDown);
export const ChevronLeftIcon = icon(lucide.ChevronLeft);
export const ChevronRightIcon = icon(lucide.ChevronRight);
export const CloseIcon = icon(lucide.X, 10, 3);
export const CloudIcon = icon(lucide.Cloud);
export const CopyIcon = icon(lucide.Copy);
export const DeskIcon = icon(lucide.Monitor, 15);
export const ExpandIcon = icon(lucide.Maximize2);
export const ExternalIcon = icon(lucide.ExternalLink);
export const FileIcon = icon(lucide.File, 13);
export const FolderIcon = icon(lucide.Folder, 13);
export const GearIcon = icon(lucide.Settings, 15);
export const GlobeIcon = icon(lucide.Globe);
export const GripIcon = icon(lucide.GripVertical, 16);
export const HandRaisedIcon = icon(lucide.Hand);
export const HideIcon = icon(lucide.X, 12, 2.25);
export const InfoIcon = icon(lucide.Info, 15);
export const KeyIcon = icon(lucide.KeyRound);
export const MapIcon = icon(lucide.Compass, 15);
export const MemoryIcon = icon(lucide.Box, 15);
export const MicrophoneIcon = icon(lucide.Mic);
export const MoreIcon = icon(lucide.Ellipsis, 14, 2.6);
export const NotesIcon = icon(Notes, 15);
export const OrbIcon = icon(Orb, 15);
export const PauseIcon = icon(lucide.Pause, 12, 1);
export const PencilIcon = icon(lucide.Pencil);
export const PlayCircleIcon = icon(PlayCircle, 11);
export const PlayIcon = icon(lucide.Play);
export const PlugIcon = icon(lucide.Plug, 15);
export const PlusIcon = icon(lucide.Plus, 13);
export const PowerIcon = icon(lucide.Power, 11);
export const RefreshIcon = icon(lucide.RefreshCw);
export const ScreenRecordIcon = icon(ScreenRecord);
export const SearchIcon = icon(lucide.Search);
export const SendIcon = icon(lucide.ArrowRight, 14);
export const ShieldIcon = icon(lucide.ShieldCheck, 14);
export const SlidersIcon = icon(lucide.Settings2, 15);
export const SparkIcon = icon(Spark, 15);
export const SparkleIcon = icon(lucide.Sparkle, 14);
export const SpeakerIcon = icon(lucide.Volume2, 15);
export const StopIcon = icon(lucide.Square);
export const TasksIcon = icon(lucide.SquareCheck, 15);
export const TerminalIcon = icon(lucide.Terminal);
export const TrashIcon = icon(lucide.Trash);
export const UserIcon = icon(lucide.UserRound, 15);
export const WhisperIcon = icon(Whisper, 15);

/**
 * Kept private, so that other modules get the chevron that can turn.
 */
const Chevron = icon(lucide.ChevronRight, 10);

/**
 * One right-pointing chevron turns a quarter to point down; swapping two drawings would leave
 * nothing to animate. An omitted `size` is passed on as undefined, which still selects the default
 * of 10.
 */
export function ChevronIcon({ isOpen = false, size, className }: IconProps & { isOpen?: boolean }) {
  return (
    <Chevron
      size={size}
      className={clsx('transition-transform duration-150 ease-out', isOpen && 'rotate-90', className)}
    />
  );
}
