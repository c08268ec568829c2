import { GearIcon } from '@renderer/shared/icons';
import { PavuWordmark } from '@renderer/shared/PavuMark';
import { CloseBoxButton, IconButton } from '../blocks/IconButton';
import type { ControlCenterViewProps } from '../viewProps';

interface FullWidthHeaderProps extends Pick<ControlCenterViewProps, 'dragHandle' | 'tabs' | 'onOpenSettings'> {
  height: number;
}

/** The bar above a view that has no column. */
export function FullWidthHeader({ dragHandle, tabs, onOpenSettings, height }: FullWidthHeaderProps) {
  return (
    <header
      {...dragHandle}
      className="grid shrink-0 grid-cols-[1fr_auto_1fr] items-center pr-5 pl-6"
      style={{ height }}
    >
      <PavuWordmark />
      <div>{tabs}</div>
      <div className="flex justify-end gap-2">
        <IconButton label="Settings" onClick={onOpenSettings}>
          <GearIcon size={14} />
        </IconButton>
        <CloseBoxButton />
      </div>
    </header>
  );
}
