import { isFiniteNumber } from '@common/numbers';
import { numberOr } from '../arguments';
import type { MarkedScreen, MarkHandle } from './markedScreen';
import type { Target } from './screenItems';

export type MarkFunction = (screen: MarkedScreen, ...values: unknown[]) => MarkHandle | null;

interface Forms {
  at(screen: MarkedScreen, x: number, y: number, ...rest: unknown[]): MarkHandle | null;
  on(screen: MarkedScreen, target: Target, ...rest: unknown[]): MarkHandle | null;
}

/** A mark goes `at` coordinates when its first argument is a number, and `on` a target otherwise. */
export function markFunction({ at, on }: Forms): MarkFunction {
  return (screen, first, second, ...rest) => {
    if (isFiniteNumber(first)) return at(screen, first, numberOr(second, 0), ...rest);
    const target = screen.items.targetRect(first);
    return target && on(screen, target, second, ...rest);
  };
}
