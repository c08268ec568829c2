/*
 * Shows the live end of a chat: the text being streamed or, without any, a title line with the
 * working time and a moving bar. The steps since the last message fold up beneath either one. All
 * of it comes from the detail and the outline, except that WorkingTime remembers when the latest
 * detail arrived and counts on from there.
 */
import { secondMs } from '@common/durations';
import type { AgentDetail } from '@common/sparks/agentDetail';
import { useNow } from '@renderer/shared/hooks/useNow';
import { useState } from 'react';
import { SweepBar } from '../../controlCenter/blocks/SweepBar';
import { formatDuration } from '../formatters';
import { HowFold } from '../trail/HowFold';
import { newestProgressTitle, type TrailItem } from '../trail/trailItems';
import { liveLineText } from './chatOutline';
import { SparkText } from './lines';

interface LiveWorkProps {
  detail: AgentDetail;
  liveSteps: TrailItem[];
  streamingText: string;
}

/** What the spark is saying or doing at this moment, over the steps since its last message. */
export function LiveWork({ detail, liveSteps, streamingText }: LiveWorkProps) {
  const { currentStep } = detail.summary;
  const isStreaming = streamingText !== '';
  // Checks the whole timeline and not just liveSteps. A running step makes the fold start open
  // even while text is streaming.
  const isAnyStepRunning = detail.timeline.some((item) => item.kind === 'step' && item.state === 'running');
  // The live line prefers currentStep and falls back on the newest title. If currentStep is
  // "Reading" and the newest title is "Sorting", the line says "Reading…", so the fold has to show
  // "Sorting" itself.
  const isTitleInLiveLine = currentStep === null || currentStep === newestProgressTitle(liveSteps);

  return (
    <>
      {isStreaming ? (
        <SparkText>{streamingText}</SparkText>
      ) : (
        <div className="relative flex items-baseline gap-4 pt-0.5 pb-2.5">
          <p className="flex-1 truncate text-[14px] text-pavu-lilac">{liveLineText(detail.summary, liveSteps)}</p>
          <WorkingTime detail={detail} />
          <span className="absolute inset-x-0 bottom-0 h-0.5 rounded-full bg-white/6" />
          <SweepBar />
        </div>
      )}
      <HowFold
        items={liveSteps}
        isInitiallyOpen={!isStreaming || isAnyStepRunning}
        isLeadingTitleShown={isStreaming || !isTitleInLiveLine}
      />
    </>
  );
}

/** Runs on from the time that the last detail brought. */
function WorkingTime({ detail }: { detail: AgentDetail }) {
  const now = useNow(secondMs);
  const [arrival, setArrival] = useState({ detail, atMs: now });
  // Setting state during render makes React render again at once, and the identity check ends that
  // after one round. The count restarts with each new detail, whose workingMs is the new base.
  if (arrival.detail !== detail) setArrival({ detail, atMs: Date.now() });
  // The arrival time can be later than the last tick: a tick at 10,000 ms and an arrival at 10,400
  // ms would give -400, which becomes 0. In statuses other than working the time stands still at
  // workingMs.
  const sinceArrivalMs = detail.summary.status === 'working' ? Math.max(0, now - arrival.atMs) : 0;
  return (
    <span className="shrink-0 text-[12px] text-pavu-text-tertiary tabular-nums">
      {formatDuration(detail.workingMs + sinceArrivalMs)}
    </span>
  );
}
