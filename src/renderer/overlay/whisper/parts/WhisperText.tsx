/*
 * Turns a whisper's marked-up text into paragraphs, lists and code blocks. The text is parsed into
 * blocks, and paragraphs and list items are split further into bold and plain runs. The caret flag
 * is handed down the same path and narrowed at each level, so that it ends up at one spot.
 */
import { byPosition } from '@renderer/shared/byPosition';
import clsx from 'clsx';
import { BulletList } from './BulletList';
import { CodeBlock } from './CodeBlock';
import { parseWhisperBlocks, splitBoldRuns, type WhisperBlock } from './whisperMarkup';

type Tone = 'dark' | 'paper';

const emphasisClassNames: Record<Tone, string> = { dark: 'text-white', paper: 'text-whisper-answer' };

interface WhisperTextProps {
  text: string;
  tone?: Tone;
  /** Puts a caret after the last word. */
  isStreaming?: boolean;
  className?: string;
}

export function WhisperText({ text, tone = 'dark', isStreaming = false, className }: WhisperTextProps) {
  const blocks = parseWhisperBlocks(text);
  // Empty text gives no wrapper either, and so no caret.
  if (blocks.length === 0) return null;
  // Position works as a key because streamed text grows at the end, so earlier blocks stay
  // mounted. With three blocks, only index 2 can carry the caret.
  return (
    <div className={clsx('flex select-text flex-col gap-[0.5em]', className)}>
      {byPosition(blocks).map(([index, block]) => (
        <Block key={index} block={block} tone={tone} hasCaret={isStreaming && index === blocks.length - 1} />
      ))}
    </div>
  );
}

function Block({ block, tone, hasCaret }: { block: WhisperBlock; tone: Tone; hasCaret: boolean }) {
  switch (block.kind) {
    case 'code':
      return <CodeBlock code={block.lines.join('\n')} language={block.language} tone={tone} hasCaret={hasCaret} />;
    case 'list':
      // The flag is narrowed once more, to the last item of the list.
      return (
        <BulletList
          items={byPosition(block.items).map(([index, item]) => (
            <InlineText key={index} text={item} tone={tone} hasCaret={hasCaret && index === block.items.length - 1} />
          ))}
        />
      );
    case 'paragraph':
      return (
        <p className="wrap-anywhere">
          <InlineText text={block.text} tone={tone} hasCaret={hasCaret} />
        </p>
      );
  }
}

/**
 * The caret class sits on the span around all the runs, so it follows the last word whether that
 * is bold or not.
 */
function InlineText({ text, tone, hasCaret }: { text: string; tone: Tone; hasCaret: boolean }) {
  return (
    <span className={clsx(hasCaret && 'whisper-caret')}>
      {byPosition(splitBoldRuns(text)).map(([index, run]) =>
        run.isBold ? (
          <strong key={index} className={clsx('font-semibold', emphasisClassNames[tone])}>
            {run.text}
          </strong>
        ) : (
          run.text
        ),
      )}
    </span>
  );
}
