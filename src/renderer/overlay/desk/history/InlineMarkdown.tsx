/*
 * Turns one string of report text into React nodes, with links and bold spans among plain strings,
 * by mapping the runs that inlineRuns cuts.
 */
import { sendAction } from '@renderer/shared/pavuBridge';
import type { MouseEvent } from 'react';
import { inlineRuns } from './inlineRuns';

export function InlineMarkdown({ text }: { text: string }) {
  return inlineRuns(text).map((run) => {
    if (run.href) return <Link key={run.start} href={run.href} label={run.text} />;
    if (!run.isBold) return run.text;
    return (
      <strong key={run.start} className="font-semibold text-pavu-text-primary">
        {run.text}
      </strong>
    );
  });
}

function Link({ href, label }: { href: string; label: string }) {
  function open(event: MouseEvent): void {
    // Stops the anchor's own navigation, so that the click only sends the address over the bridge
    // as an openLink action.
    event.preventDefault();
    event.stopPropagation();
    sendAction({ type: 'openLink', url: href });
  }

  return (
    <a
      href={href}
      title={href}
      draggable={false}
      onClick={open}
      className="text-pavu-periwinkle underline underline-offset-2"
    >
      {label}
    </a>
  );
}
