/*
 * Draws a switch that keeps no state of its own: its look follows `isOn`, and a click sends an
 * action to the app. Its accessible name comes from `label` or from the card around it.
 */
import type { AppAction } from '@common/actions/appAction';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { use } from 'react';
import { SettingLabelContext } from './SettingCard';

interface ToggleProps {
  isOn: boolean;
  /**
   * Builds the action to send; it is called with the opposite of the current `isOn`.
   */
  action(isOn: boolean): AppAction;
  isDisabled?: boolean;
  /** The accessible name of a switch that stands outside a `SettingCard`. */
  label?: string;
}

/** Asks for the change, and moves only when the state comes back changed. */
export function Toggle({ isOn, action, isDisabled = false, label }: ToggleProps) {
  // Outside a card this is an empty object, so the switch then has no name unless `label` is
  // given.
  const cardLabel = use(SettingLabelContext);
  // The 18px thumb starts 3px from the left of a 44px track and moves 20px, which leaves 3px on
  // the right.
  return (
    <button
      type="button"
      role="switch"
      aria-checked={isOn}
      {...(label ? { 'aria-label': label } : cardLabel)}
      disabled={isDisabled}
      onClick={() => sendAction(action(!isOn))}
      className="relative h-6 w-11 shrink-0 rounded-full bg-pavu-surface-raised inset-ring inset-ring-white/12 disabled:opacity-55"
    >
      <span
        className={clsx(
          'absolute inset-0 rounded-full bg-pavu-gradient shadow-[0_0_16px_-2px_rgb(91_124_255/0.7)] transition-opacity duration-200',
          !isOn && 'opacity-0',
        )}
      />
      <span
        className={clsx(
          'absolute top-[3px] left-[3px] size-[18px] rounded-full bg-white shadow-sm duration-200 motion-safe:transition-[translate]',
          isOn && 'translate-x-5',
        )}
      />
    </button>
  );
}
