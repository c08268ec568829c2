/*
 * Turns the shared button into an on/off switch. It holds no state: a click reports the opposite
 * of isOn, and the pill changes once the parent passes the new value.
 */
import { Button } from '@renderer/shared/controls/Button';
import type { ReactNode } from 'react';

interface SwitchPillProps {
  isOn: boolean;
  onChange(isOn: boolean): void;
  className?: string;
  children: ReactNode;
}

export function SwitchPill({ isOn, onChange, ...buttonProps }: SwitchPillProps) {
  return (
    <Button
      variant="secondary"
      size="sm"
      role="switch"
      aria-checked={isOn}
      onClick={() => onChange(!isOn)}
      {...buttonProps}
    />
  );
}
