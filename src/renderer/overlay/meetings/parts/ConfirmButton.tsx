import { Button } from '@renderer/shared/controls/Button';
import clsx from 'clsx';
import { useState } from 'react';

interface ConfirmButtonProps {
  label: string;
  armedLabel: string;
  onConfirm(): void;
}

/** Acts on its second click, and disarms when it loses the focus. */
export function ConfirmButton({ label, armedLabel, onConfirm }: ConfirmButtonProps) {
  const [isArmed, setIsArmed] = useState(false);
  function press() {
    setIsArmed(!isArmed);
    if (isArmed) onConfirm();
  }
  return (
    <Button variant="ghost" size="sm" onClick={press} onBlur={() => setIsArmed(false)}>
      <span className={clsx(isArmed && 'text-pavu-danger')}>{isArmed ? armedLabel : label}</span>
    </Button>
  );
}
