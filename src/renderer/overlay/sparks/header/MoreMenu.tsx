/*
 * Puts a "More" button in the header and hangs one of two panels under it: the menu or the
 * permissions popover. A single state value names the open panel, so the two can't show together,
 * and choosing Permissions swaps one for the other. Most entries send an action or call back to
 * the header and then close the menu. Deleting takes two presses and therefore stays open after
 * the first.
 */
import type { AgentDetail } from '@common/sparks/agentDetail';
import { useArming } from '@renderer/shared/hooks/useArming';
import { useOutsideClose } from '@renderer/shared/hooks/useOutsideClose';
import { CopyIcon, FolderIcon, MoreIcon, ShieldIcon, TrashIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { type ReactNode, useRef, useState } from 'react';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { HangingPanel } from './HangingPanel';
import { PermissionsPopover } from './PermissionsPopover';

interface MoreMenuProps {
  detail: AgentDetail;
  onCopyAll(): void;
  onDeleted(): void;
}

export function MoreMenu({ detail, onCopyAll, onDeleted }: MoreMenuProps) {
  const { summary, permissions, artifacts, workspacePath } = detail;
  // The id comes from the summary, so the menu's actions and the detail it shows concern the same
  // spark.
  const agentId = summary.id;
  // Null means closed. The button opens the menu only from null: pressed while the permissions
  // show, it closes them and doesn't go back to the menu.
  const [openPanel, setOpenPanel] = useState<'menu' | 'permissions' | null>(null);
  const groupRef = useRef<HTMLDivElement>(null);
  const close = () => setOpenPanel(null);
  // Wraps an act into a click handler that runs it and then closes the panel. The delete entry
  // does without it, because closing after the first press would take away the request for a
  // second one.
  const closingAfter = (act: () => void) => () => {
    act();
    close();
  };
  // The ref spans the button as well as the panels, so a press on the button counts as inside and
  // is left to the button's own toggle.
  useOutsideClose(groupRef, openPanel !== null, close);

  return (
    <div ref={groupRef} className="relative">
      <IconButton
        label="More actions"
        title="More"
        aria-expanded={openPanel !== null}
        className="aria-expanded:border-pavu-periwinkle/50 aria-expanded:bg-white/12 aria-expanded:text-pavu-text-primary"
        onClick={() => setOpenPanel(openPanel ? null : 'menu')}
      >
        <MoreIcon />
      </IconButton>
      {openPanel === 'permissions' && (
        <PermissionsPopover agentId={agentId} permissions={permissions} onClose={close} />
      )}
      {openPanel === 'menu' && (
        <HangingPanel className="w-57.5">
          <MenuItem icon={<ShieldIcon />} label="Permissions…" onClick={() => setOpenPanel('permissions')} />
          <MenuItem
            icon={<FolderIcon size={14} />}
            label="Show workspace in Finder"
            onClick={closingAfter(() => sendAction({ type: 'revealAgentFile', agentId, path: workspacePath }))}
          />
          {artifacts.length > 0 && (
            <MenuItem icon={<CopyIcon size={14} />} label="Copy all files to…" onClick={closingAfter(onCopyAll)} />
          )}
          <hr className="mx-2 my-1.5 border-pavu-border" />
          <DeleteItem agentId={agentId} onDeleted={onDeleted} />
        </HangingPanel>
      )}
    </div>
  );
}

/**
 * A component of its own, so that the armed state lives as long as the open menu: closing the menu
 * unmounts it, and a reopened menu starts from "Delete chat" again.
 */
function DeleteItem({ agentId, onDeleted }: { agentId: string; onDeleted(): void }) {
  const { isArmed, press } = useArming(() => {
    // The delete is sent before the owner is told, so the request is already out when `onDeleted`
    // changes what is on screen.
    sendAction({ type: 'deleteAgent', agentId });
    onDeleted();
  });

  return (
    <>
      <MenuItem
        tone="danger"
        icon={<TrashIcon size={14} />}
        label={isArmed ? 'Click again to delete' : 'Delete chat'}
        onClick={press}
      />
      {isArmed && (
        <p className="pt-1.5 pb-1 text-center text-[11px] text-pavu-text-tertiary leading-4">
          The workspace folder and its files stay.
        </p>
      )}
    </>
  );
}

interface MenuItemProps {
  icon: ReactNode;
  label: string;
  tone?: 'default' | 'danger';
  onClick(): void;
}

function MenuItem({ icon, label, tone = 'default', onClick }: MenuItemProps) {
  // In the default tone `*:` colours child elements, which means the icon; the label is bare text
  // and keeps the inherited colour. The danger tone colours both.
  return (
    <button
      type="button"
      onClick={onClick}
      className={clsx(
        'flex h-8.5 w-full items-center gap-2.5 whitespace-nowrap rounded-[10px] px-2.5 font-medium text-[13px] -outline-offset-2 transition-colors',
        tone === 'danger' ? 'text-pavu-danger hover:bg-pavu-danger/12' : 'hover:bg-white/7 *:text-pavu-text-secondary',
      )}
    >
      {icon}
      {label}
    </button>
  );
}
