/*
 * Models a two-field sign-in page that the relay works by clicks, keys and text. Input changes the
 * focused field, and `page` derives from that state a fresh description to be drawn. Hit-testing
 * uses the same `rowRect` as the drawing, so clicks land on what is seen.
 */
import type { Point } from '@common/geometry/point';
import { containsPoint } from '@common/geometry/rect';
import { rowRect, type WebPage } from './webPage';

/**
 * Longer text shows only its last 36 characters, so the end being typed stays in view.
 */
const visibleLength = 36;

interface Field {
  field: 'email' | 'password';
  label: string;
  text: string;
}

/** The page that every take-over of the demo finds. Any email and password are accepted. */
export class SignInForm {
  readonly fields: Field[] = [
    { field: 'email', label: 'Email', text: '' },
    { field: 'password', label: 'Password', text: '' },
  ];
  focused: Field | undefined;
  isAccepted = false;

  constructor(public url: string) {}

  get page(): WebPage {
    const rows = this.fields.map((entry) => ({
      label: entry.label,
      value: (entry.field === 'password' ? '•'.repeat(entry.text.length) : entry.text).slice(-visibleLength),
      isFocused: entry === this.focused,
    }));
    return this.isAccepted
      ? { url: this.url, heading: 'Welcome back', rows: rows.slice(0, 1), button: 'Your account' }
      : { url: this.url, heading: 'Sign in', rows, button: 'Continue' };
  }

  click(point: Point): void {
    if (this.isAccepted) return;
    // A click outside the fields takes the focus away, and typing then does nothing.
    this.focused = this.fields.find((_, index) => containsPoint(rowRect(index), point));
    // The button lies at index 2, below the two fields. `submit` then sets the focus anew.
    if (containsPoint(rowRect(this.fields.length), point)) this.submit();
  }

  type(text: string): void {
    if (this.focused) this.focused.text += text;
  }

  erase(): void {
    if (this.focused) this.focused.text = this.focused.text.slice(0, -1);
  }

  /** Goes to the first field that is still empty, or signs in. */
  submit(): void {
    this.focused = this.fields.find(({ text }) => text === '');
    this.isAccepted = !this.focused;
  }
}
