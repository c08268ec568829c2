import { actingAccentColor } from '@renderer/shared/orb/orbPalette';
import { useOverlayPage } from '../page/overlayHooks';

const pillGap = 12;
/** A taller menu bar has the camera's notch in its middle, which would hide the pill. */
const tallestPlainMenuBar = 31;

/** Says that Pavu has the mouse and the keyboard, and how to take them back. */
export function ActingFrame() {
  const menuBarHeight = useOverlayPage().display.workArea.y;
  const top = pillGap + (menuBarHeight > tallestPlainMenuBar ? menuBarHeight : 0);
  return (
    <div className="absolute inset-0">
      <div
        className="absolute inset-0 motion-safe:animate-pulse"
        style={{ boxShadow: `inset 0 0 0 2px ${actingAccentColor}AA, inset 0 0 60px ${actingAccentColor}55` }}
      />
      <p
        role="status"
        className="absolute left-1/2 -translate-x-1/2 rounded-full border bg-[#1A1206]/90 px-3.5 py-1.5 text-xs font-medium whitespace-nowrap text-pavu-amber-soft"
        style={{ top, borderColor: `${actingAccentColor}66`, boxShadow: `0 0 24px ${actingAccentColor}55` }}
      >
        Pavu is in control · press <strong className="font-bold text-white">esc</strong> to stop
      </p>
    </div>
  );
}
