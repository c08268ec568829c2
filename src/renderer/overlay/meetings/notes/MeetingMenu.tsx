/*
 * Provides the "More actions" menu of a meeting, whose one item deletes it after a second click.
 * The popover supplies the toggle for its button and renders the item, and the item passes the
 * deletion to useArming.
 */
import { useArming } from '@renderer/shared/hooks/useArming';
import { MoreIcon, TrashIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { Popover, popoverItemClassName } from '../parts/Popover';

const menuWidth = 240;

export function MeetingMenu({ onDelete }: { onDelete(): void }) {
  return (
    <Popover
      align="right"
      width={menuWidth}
      button={(toggle) => (
        <IconButton label="More actions" title="More" {...toggle}>
          <MoreIcon size={14} />
        </IconButton>
      )}
    >
      {() => <DeleteItem onDelete={onDelete} />}
    </Popover>
  );
}

/**
 * The click calls press and not onDelete, so useArming decides when the deletion runs. Once armed,
 * the label asks for the second click and the text below tells what else will be lost. The armed
 * state belongs to this item, so it is gone once the item is unmounted.
 */
function DeleteItem({ onDelete }: { onDelete(): void }) {
  const { isArmed, press } = useArming(onDelete);
  return (
    <>
      <button
        type="button"
        onClick={press}
        className={clsx(popoverItemClassName, isArmed ? 'font-medium text-pavu-danger' : 'hover:text-pavu-danger')}
      >
        <TrashIcon size={13} />
        {isArmed ? 'Click again to delete' : 'Delete meeting'}
      </button>
      {isArmed && (
        <p className="px-2.5 pt-1 pb-1.5 text-[11.5px] text-pavu-text-secondary leading-4">
          The notes, transcript, recording and its tasks go too.
        </p>
      )}
    </>
  );
}
