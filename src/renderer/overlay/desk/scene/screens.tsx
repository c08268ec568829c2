/*
 * Holds the stateless screens that the monitor can show. Terminal, reader and editor all take an
 * array of lines but read it differently: the terminal shows the end of it, while the other two
 * take the first line as a heading and show the start of what follows. The numbers that they get
 * from one shared helper serve as React keys, and in the editor as line numbers too.
 */
import type { DeskTask } from '@common/desk/deskTask';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { nameOf } from '../addresses';

/**
 * At Tailwind's default spacing, fifteen rows of 14 pixels, the cursor's 14 and the padding's 8
 * fill the monitor's 232 pixels exactly, so one more row would be partly cut off at the top.
 */
const terminalLineCount = 15;
const readerLineCount = 11;
/**
 * The header takes 26 pixels with 6 below it, and thirteen rows of 15 bring that to 227 of the
 * 232; a fourteenth would not fit.
 */
const editorLineCount = 13;

type LinesProps = { lines: string[] };

const centred = 'flex size-full flex-col items-center justify-center gap-1 px-12 text-center';

export function QuietScreen({ children }: { children: ReactNode }) {
  return <p className={clsx(centred, 'text-[12px] text-pavu-text-tertiary')}>{children}</p>;
}

/**
 * Without a last task only the greeting shows. One that ended in another status than "done" is
 * introduced with "Last:", so that it does not pass for finished work.
 */
export function RestScreen({ lastTask }: { lastTask: DeskTask | undefined }) {
  return (
    <div className={clsx(centred, 'bg-radial-[at_50%_120%] from-pavu-violet/40 to-70% to-[#0b0d1f]')}>
      <p className="font-semibold text-[16px] tracking-tight">Ready for the next task</p>
      {lastTask && (
        <p className="wrap-anywhere line-clamp-2 text-[12px] text-pavu-text-secondary leading-4.5">
          {lastTask.status === 'done' ? 'Last done: ' : 'Last: '}
          {lastTask.text}
        </p>
      )}
    </div>
  );
}

export function BootScreen({ isDeskOnline }: { isDeskOnline: boolean }) {
  return (
    <div className={clsx(centred, 'bg-radial from-[#14264a] to-80% to-[#070a18]')}>
      <span className="mb-2.5 size-7 rounded-full border-2 border-pavu-ink/20 border-t-pavu-ink motion-safe:animate-spin" />
      <p className="font-semibold text-[15px]">{isDeskOnline ? 'Starting your task' : 'Waking up'}</p>
      <p className="text-[12px] text-pavu-text-secondary">
        {isDeskOnline ? 'It picks it up in a moment.' : 'It takes about ten seconds.'}
      </p>
    </div>
  );
}

/**
 * The lines are pushed to the bottom, so short output sits just above the cursor. A line that
 * starts with "$ " is coloured as a command.
 */
export function TerminalScreen({ lines }: LinesProps) {
  return (
    <div className="flex size-full flex-col justify-end bg-[#080c12] px-3 py-1 font-mono text-[#c5cfe0] text-[10.5px] leading-3.5">
      {numbered(lines.slice(-terminalLineCount)).map(({ number, line }) => (
        <p
          key={number}
          className={clsx(
            'h-3.5 shrink-0 overflow-hidden whitespace-pre',
            line.startsWith('$ ') && 'text-pavu-success',
          )}
        >
          {line}
        </p>
      ))}
      <span className="my-px h-3 w-1.5 shrink-0 bg-pavu-success motion-safe:animate-[desk-cursor_1s_step-end_infinite]" />
    </div>
  );
}

/**
 * Expects the address or search first, the title second and the text after that. With no lines at
 * all the address is empty and the title undefined, so the bar still draws over an empty page.
 */
export function ReaderScreen({ lines: [address = '', title, ...text] }: LinesProps) {
  const isSearch = address.startsWith('Searching: ');
  return (
    <div className="size-full bg-[#f5f4f0] text-[#454a5c] text-[11px] leading-4">
      <div className="flex h-7 items-center gap-2 border-black/8 border-b bg-[#e7e6e1] px-2.5">
        <span className="rounded-full bg-[#3f58cf] px-2 font-semibold text-[9.5px] text-white">
          {isSearch ? 'Search' : 'Reading'}
        </span>
        <span className="truncate text-[10.5px]">{address.replace(/^https?:\/\//, '')}</span>
      </div>
      <div className="space-y-1.5 px-5 py-3.5">
        <p className="truncate font-bold text-[#1b1e2e] text-[15px] leading-5">{title}</p>
        {numbered(text.slice(0, readerLineCount)).map(({ number, line }) => (
          <p key={number} className="wrap-anywhere line-clamp-2">
            {line}
          </p>
        ))}
      </div>
    </div>
  );
}

/**
 * The first line is the path, shown by name on the tab and in full beside it, so number 1 belongs
 * to the line after it.
 */
export function EditorScreen({ lines: [path = '', ...text] }: LinesProps) {
  return (
    <div className="size-full bg-[#131627] text-[10.5px] leading-[15px]">
      <div className="mb-1.5 flex h-6.5 items-center gap-2.5 bg-[#0b0d1a] pr-3">
        <span className="max-w-1/2 shrink-0 truncate border-pavu-violet border-t-2 bg-[#131627] px-3 leading-6">
          {nameOf(path)}
        </span>
        <span className="truncate text-[10px] text-pavu-text-tertiary">{path}</span>
      </div>
      {numbered(text.slice(0, editorLineCount)).map(({ number, line }) => (
        <p key={number} className="flex gap-3 whitespace-pre font-mono text-[#d3d8f0]">
          <span className="w-7 shrink-0 text-right text-pavu-text-tertiary/70">{number}</span>
          {line}
        </p>
      ))}
    </div>
  );
}

/**
 * Counts from 1 within the lines handed in, so in the terminal a number is a place on the screen
 * and not in the whole output.
 */
function numbered(lines: string[]) {
  return lines.map((line, index) => ({ line, number: index + 1 }));
}
