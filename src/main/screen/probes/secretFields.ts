import type { FocusedElement } from './probeRecords';

export const secretFieldLabelPattern =
  /password|passcode|passphrase|cvv|cvc|card number|security code|secret|api key|token|pin\b/i;

/** A plain field counts as secure when its label names a secret, and no secure field gives its text away. */
export function withoutSecrets(element: FocusedElement): FocusedElement {
  const isSecure = element.isSecure || secretFieldLabelPattern.test(element.label ?? '');
  return { ...element, isSecure, value: isSecure ? null : element.value };
}
