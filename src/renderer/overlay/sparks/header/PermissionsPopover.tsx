/*
 * Lists the permissions of one existing spark as checkboxes and sends each change at once, so
 * "Done" merely closes the panel and there is nothing to save or cancel. The boxes show the
 * `permissions` prop and keep no copy, so a tick follows from the detail that comes back down.
 */
import type { AgentPermissions } from '@common/sparks/agentSettings';
import { Checkbox } from '@renderer/shared/controls/Checkbox';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { sendAction } from '@renderer/shared/pavuBridge';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { agentPermissionKeys, agentPermissionLabels } from '../agentPermissionLabels';
import { HangingPanel } from './HangingPanel';

interface PermissionsPopoverProps {
  agentId: string;
  permissions: AgentPermissions;
  onClose(): void;
}

export function PermissionsPopover({ agentId, permissions, onClose }: PermissionsPopoverProps) {
  function setPermission(key: keyof AgentPermissions, isAllowed: boolean) {
    // The action carries the whole set, not just the changed key: the spread keeps the other
    // permissions as they are, and `[key]` comes after it so that the new value wins.
    sendAction({ type: 'setAgentPermissions', agentId, permissions: { ...permissions, [key]: isAllowed } });
  }

  return (
    <HangingPanel className="w-77.5">
      <div className="flex h-8 items-center justify-between px-2.5">
        <PaneSectionLabel>This spark may</PaneSectionLabel>
        <TextButton onClick={onClose}>Done</TextButton>
      </div>
      {agentPermissionKeys.map((key) => {
        const { title, hint } = agentPermissionLabels[key];
        return (
          <Checkbox
            key={key}
            isChecked={permissions[key]}
            onChange={(isAllowed) => setPermission(key, isAllowed)}
            className="flex-row-reverse rounded-[10px] px-2.5 py-1.5 transition-colors hover:bg-white/6"
          >
            <span className="min-w-0 flex-1">
              <span className="block font-medium text-[13px] leading-[18px]">{title}</span>
              <span title={hint} className="block truncate text-[11px] text-pavu-text-tertiary leading-4">
                {hint}
              </span>
            </span>
          </Checkbox>
        );
      })}
    </HangingPanel>
  );
}
