import { redactSecrets } from '@common/redactSecrets';
import { readFocusedElement } from '@main/screen/probes/frontApp';
import type { FocusedElement } from '@main/screen/probes/probeRecords';
import type { TypedEvent } from '../demonstration';

/**
 * Keys typed without a pause. The focused field is read as the run begins, because the Tab or Enter that ends it moves
 * the focus away from a password field, and again as it ends, for what the field then holds.
 */
export class TypingRun {
  /** Has no text until `readField` has found out whether that is a password. */
  readonly event: TypedEvent;
  private buffer = '';
  private readonly firstReading = readFocusedElement();
  /** The first reading, once it is there. One that comes after the run has ended may be of another field. */
  private fieldSeenWhileTyping: FocusedElement | null = null;

  constructor(appName: string | null) {
    this.event = {
      kind: 'typed',
      at: Date.now(),
      appName,
      text: '[redacted]',
      fieldValue: null,
      fieldLabel: null,
      isSecret: false,
    };
    void this.firstReading.then((field) => {
      this.fieldSeenWhileTyping = field;
    });
  }

  type(character: string): void {
    this.buffer += character;
  }

  backspace(): void {
    this.buffer = this.buffer.slice(0, -1);
  }

  /** Ends the run and completes its event. After a mere pause the focus is where the last keys went. */
  async readField({ isEndedByPause }: { isEndedByPause: boolean }): Promise<void> {
    const certainField = isEndedByPause ? null : this.fieldSeenWhileTyping;
    const [first, last] = await Promise.all([this.firstReading, readFocusedElement()]);
    const hasFocusMoved = certainField !== null && !isSameField(certainField, last);
    const readings = (hasFocusMoved ? [certainField] : [first, last]).filter((field) => field !== null);

    const secureField = readings.find(({ isSecure }) => isSecure);
    const value = secureField || hasFocusMoved ? null : last?.value;
    this.event.isSecret = secureField !== undefined;
    this.event.text = secureField ? '[typed a password]' : redactSecrets(this.buffer);
    this.event.fieldLabel = (secureField ?? readings.at(-1))?.label ?? null;
    this.event.fieldValue = value ? redactSecrets(value) : null;
  }
}

function isSameField(first: FocusedElement, second: FocusedElement | null): boolean {
  return first.appName === second?.appName && first.role === second.role && first.label === second.label;
}
