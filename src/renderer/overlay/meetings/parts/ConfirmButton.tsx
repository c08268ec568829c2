import { Button } from '@renderer/shared/controls/Button';
import { useArming } from '@renderer/shared/hooks/useArming';
import clsx from 'clsx';

interface ConfirmButtonProps {
  label: string;
  armedLabel: string;
  onConfirm(): void;
}

/** Acts on its second click, and disarms when it loses the focus. */
export function ConfirmButton({ label, armedLabel, onConfirm }: ConfirmButtonProps) {
  const { isArmed, press, disarm } = useArming(onConfirm);
  return (
    <Button variant="ghost" size="sm" onClick={press} onBlur={disarm}>
      <span className={clsx(isArmed && 'text-pavu-danger')}>{isArmed ? armedLabel : label}</span>
    </Button>
  );
}
