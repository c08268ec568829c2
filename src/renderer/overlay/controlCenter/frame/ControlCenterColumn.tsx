/*
 * Lays out the column from top to bottom: a header to drag by, the tabs, the view's list and a
 * footer with the settings button. The view passes its content in as nodes, and the column just
 * places them. The header and the settings button are exported too, for layouts that don't use the
 * whole column.
 */
import { PavuWordmark } from '@renderer/shared/decoration/PavuMark';
import { tourAnchor } from '@renderer/shared/dom/tourAnchor';
import { GearIcon } from '@renderer/shared/icons';
import type { ReactNode } from 'react';
import { settingsSidebarWidth } from '../../settingsBox/boxMetrics';
import { IconButton } from '../blocks/IconButton';
import type { DragHandle } from '../dragHandle';
import type { ControlCenterViewProps } from '../viewProps';

interface ControlCenterColumnProps extends Pick<ControlCenterViewProps, 'dragHandle' | 'tabs' | 'onOpenSettings'> {
  headerTrailing?: ReactNode;
  footerLeading?: ReactNode;
  /** The view's list. They stand in a flex column: the part that scrolls takes `min-h-0 flex-1`. */
  children: ReactNode;
}

/** The left column of a view that is a list beside a detail pane. */
export function ControlCenterColumn({
  dragHandle,
  tabs,
  headerTrailing,
  footerLeading,
  onOpenSettings,
  children,
}: ControlCenterColumnProps) {
  // `min-h-0` lets the list's area shrink below its content, so a long list can scroll inside it
  // instead of pushing the footer out. The width is the one that Backdrop gives its lighter strip,
  // so the two line up.
  return (
    <aside className="relative flex h-full shrink-0 flex-col" style={{ width: settingsSidebarWidth }}>
      <ColumnHeader dragHandle={dragHandle}>{headerTrailing}</ColumnHeader>
      {tabs}
      <div className="flex min-h-0 flex-1 flex-col">{children}</div>
      <footer className="flex min-h-13 shrink-0 items-center gap-2 border-white/6 border-t py-2 pr-3 pl-4">
        <div className="flex min-w-0 flex-1 items-center gap-2">{footerLeading}</div>
        <OpenSettingsButton onOpenSettings={onOpenSettings} />
      </footer>
    </aside>
  );
}

export function ColumnHeader({ dragHandle, children }: { dragHandle: DragHandle; children?: ReactNode }) {
  // Buttons passed as children stay clickable, since isDragHandle refuses a press that lands on a
  // control.
  return (
    <div {...dragHandle} className="flex h-16 shrink-0 items-center justify-between pr-4 pl-6">
      <PavuWordmark />
      {children}
    </div>
  );
}

export function AppVersion({ version }: { version: string }) {
  return <span className="pl-2 text-[12px] text-pavu-text-tertiary">Pavu v{version}</span>;
}

export function OpenSettingsButton({ onOpenSettings }: Pick<ControlCenterViewProps, 'onOpenSettings'>) {
  return (
    <IconButton label="Settings" onClick={onOpenSettings} {...tourAnchor('settings')}>
      <GearIcon size={14} />
    </IconButton>
  );
}
