import { find } from './dom';

export const sampleApp = find('#sample-app', HTMLElement);

let lastFocused: HTMLElement = sampleApp;

/** An app keeps its focused element while another window has the keyboard. */
export const sampleAppFocus = () => lastFocused;

/** The mail app says what was done to it in its status line, where a test can read it. */
export function startSampleApp(): void {
  const status = find('output', HTMLOutputElement);
  const message = find('textarea', HTMLTextAreaElement);
  sampleApp.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement) lastFocused = target;
  });
  sampleApp.addEventListener('submit', (event) => {
    event.preventDefault();
    status.value = message.value ? `Sent: ${message.value}` : 'Sent';
    message.value = '';
  });
  for (const button of sampleApp.querySelectorAll<HTMLElement>('[type="button"]')) {
    button.addEventListener('click', () => {
      status.value = button.dataset.status ?? `Marked as read: ${button.ariaLabel}`;
    });
  }
}
