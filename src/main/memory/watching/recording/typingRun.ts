import { redactSecrets } from '@common/redactSecrets';
import { readFocusedElement } from '@main/screen/probes/frontApp';
import type { FocusedElement } from '@main/screen/probes/probeRecords';
import type { TypedEvent } from '../demonstration';

interface Reading extends FocusedElement {
  /** It came back after the user had done something that moves the focus, so it may be of another field. */
  isLate: boolean;
}

/**
 * Keys typed without a pause. The focused field is read as the run begins, because the Tab or Enter that ends it moves
 * the focus away from a password field, and again as it ends, for what the field then holds. A read can fail or take
 * longer than the typing, so the keys reach the event only once their field is known to be a plain one.
 */
export class TypingRun {
  readonly event: TypedEvent;
  private buffer = '';
  private readonly firstReading: Promise<Reading | null>;

  constructor(
    appName: string | null,
    private readonly focusMoved: AbortSignal,
  ) {
    this.event = {
      kind: 'typed',
      at: Date.now(),
      appName,
      text: null,
      fieldValue: null,
      fieldLabel: null,
      isSecret: false,
    };
    this.firstReading = this.readField();
  }

  type(character: string): void {
    this.buffer += character;
  }

  backspace(): void {
    this.buffer = this.buffer.slice(0, -1);
  }

  /** Completes the event with what can be found out about its field. */
  async finish(): Promise<void> {
    const [first, last] = await Promise.all([this.firstReading, this.readField()]);
    const readings = readingsOfOwnField([first, last], this.buffer);
    const field = readings.find(({ isSecure }) => isSecure) ?? readings.at(-1);
    if (!field) return;

    this.event.isSecret = field.isSecure;
    this.event.text = field.isSecure ? '[typed a password]' : redactSecrets(this.buffer);
    this.event.fieldLabel = field.label;
    if (field === last && field.value) this.event.fieldValue = redactSecrets(field.value);
  }

  private async readField(): Promise<Reading | null> {
    const field = await readFocusedElement();
    // An app that keeps its controls to itself gives no role, and would not tell of a password field either.
    return field?.role ? { ...field, isLate: this.focusMoved.aborted } : null;
  }
}

/** A late reading counts when it is of the same field as one that was in time, or shows what was typed. */
function readingsOfOwnField(answers: (Reading | null)[], typed: string): Reading[] {
  const readings = answers.filter((reading) => reading !== null);
  const inTime = readings.filter(({ isLate }) => !isLate);
  const showsTyping = ({ value }: Reading) => typed !== '' && value?.endsWith(typed);
  return readings.filter((reading) => inTime.some((other) => isSameField(reading, other)) || showsTyping(reading));
}

function isSameField(first: FocusedElement, second: FocusedElement): boolean {
  return (
    first.appName === second.appName &&
    first.role === second.role &&
    first.label === second.label &&
    first.isSecure === second.isSecure
  );
}
