/*
 * Draws a header in three parts: the wordmark, the tabs, and the settings and close buttons.
 */
import { PavuWordmark } from '@renderer/shared/decoration/PavuMark';
import { CloseBoxButton } from '../blocks/IconButton';
import type { ControlCenterViewProps } from '../viewProps';
import { OpenSettingsButton } from './ControlCenterColumn';

interface FullWidthHeaderProps extends Pick<ControlCenterViewProps, 'dragHandle' | 'tabs' | 'onOpenSettings'> {
  height: number;
}

/** The bar above a view that has no column. */
export function FullWidthHeader({ dragHandle, tabs, onOpenSettings, height }: FullWidthHeaderProps) {
  // The outer columns share the free room equally, which centres the tabs. Their wrapper stays
  // even when ControlCenterTabs renders nothing, so the buttons keep the third column.
  return (
    <header
      {...dragHandle}
      className="grid shrink-0 grid-cols-[1fr_auto_1fr] items-center pr-5 pl-6"
      style={{ height }}
    >
      <PavuWordmark />
      <div>{tabs}</div>
      <div className="flex justify-end gap-2">
        <OpenSettingsButton onOpenSettings={onOpenSettings} />
        <CloseBoxButton />
      </div>
    </header>
  );
}
