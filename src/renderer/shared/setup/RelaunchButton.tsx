/*
 * A button that asks for the app to be relaunched; without a `variant`, the look is left to
 * `Button`.
 */
import { Button } from '../controls/Button';
import { RefreshIcon } from '../icons';
import { sendAction } from '../pavuBridge';

export function RelaunchButton({ variant }: { variant?: 'secondary' }) {
  return (
    <Button size="lg" variant={variant} onClick={() => sendAction({ type: 'relaunchApp' })}>
      <RefreshIcon size={14} /> Quit & reopen
    </Button>
  );
}
