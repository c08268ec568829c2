import type { TourState } from '@common/onboarding/tourState';

export const tourAnchorAttribute = 'data-tour-anchor';

/** Spread on an element, it lets the tour's coach marks find it. */
export function tourAnchor(name: NonNullable<TourState['coachAnchor']>) {
  return { [tourAnchorAttribute]: name };
}
