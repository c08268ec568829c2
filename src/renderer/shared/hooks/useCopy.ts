import { useState } from 'react';
import { useTimeout } from './useTimeout';

const copiedForMs = 1500;

/** `isCopied` holds for a moment after a copy that worked. */
export function useCopy(text: string): { isCopied: boolean; copy(): void } {
  const [isCopied, setIsCopied] = useState(false);

  useTimeout(isCopied, copiedForMs, () => setIsCopied(false));

  return { isCopied, copy: () => setIsCopied(copyText(text)) };
}

/** `navigator.clipboard` needs focus and a permission, and an overlay has neither. The copy command needs only a click. */
function copyText(text: string): boolean {
  const supplyText = (event: ClipboardEvent) => {
    event.clipboardData?.setData('text/plain', text);
    event.preventDefault();
  };
  document.addEventListener('copy', supplyText);
  const isCopied = document.execCommand('copy');
  document.removeEventListener('copy', supplyText);
  return isCopied;
}
