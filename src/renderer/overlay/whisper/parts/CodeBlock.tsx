/*
 * Shows a piece of code in a framed block with its language and a copy button. Long code scrolls
 * inside the block, below the header, so the button stays in view.
 */
import { useCopy } from '@renderer/shared/hooks/useCopy';
import clsx from 'clsx';

const toneClassNames = {
  dark: { block: 'border-white/8 bg-black/35', header: 'border-white/6 text-pavu-text-tertiary' },
  paper: { block: 'border-whisper-ink/12 bg-whisper-code', header: 'border-whisper-ink/8 text-whisper-ink-soft' },
};

interface CodeBlockProps {
  code: string;
  /**
   * Null when the language is unknown; the header then says "code".
   */
  language: string | null;
  tone: keyof typeof toneClassNames;
  hasCaret: boolean;
}

export function CodeBlock({ code, language, tone, hasCaret }: CodeBlockProps) {
  // Copies the bare code string; the header and the caret, which is only a class, are not part of
  // it.
  const { isCopied, copy } = useCopy(code);
  const { block, header } = toneClassNames[tone];
  return (
    <div className={clsx('overflow-clip rounded-xl border', block)}>
      <div className={clsx('flex h-7 select-none items-center justify-between border-b px-3', header)}>
        <span className="section-caption text-[10px]">{language ?? 'code'}</span>
        <button type="button" className="rounded-sm font-semibold text-[11px] hover:underline" onClick={copy}>
          {isCopied ? 'Copied' : 'Copy'}
        </button>
      </div>
      <pre className="box-content max-h-[18em] overflow-auto px-3 py-2 font-mono text-[12.5px] leading-normal">
        <code className={clsx(hasCaret && 'whisper-caret')}>{code}</code>
      </pre>
    </div>
  );
}
