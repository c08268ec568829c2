/*
 * Draws the form where the user describes a task and starts a spark with it. The typed text and
 * the screen choice live here as state, while useSparkStart sends the request and supplies the
 * sending state and any problem to show. The field's Enter key, the Start button and the example
 * cards all lead to the same start call, whereas the example rows only fill the field.
 * isEmptyState switches the heading, the field's height and the form the examples take.
 */
import type { AgentsState } from '@common/sparks/agentsState';
import { useCompanionState } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { Checkbox } from '@renderer/shared/controls/Checkbox';
import { PavuMark } from '@renderer/shared/decoration/PavuMark';
import { isEnter } from '@renderer/shared/dom/inputEvents';
import { useAutoFocus } from '@renderer/shared/hooks/useAutoFocus';
import { SparkIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { type KeyboardEvent, useState } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { BrainHint } from '../BrainHint';
import { ExampleCards, ExampleRows } from './examples';
import { useSparkStart } from './useSparkStart';

const placeholder = 'What should Pavu work on?';

interface AgentComposerProps {
  agents: AgentsState;
  /** The user has no spark at all. */
  isEmptyState: boolean;
  isActive: boolean;
  onSent(agentId: string): void;
}

export function AgentComposer({ agents: { brainSupport }, isEmptyState, isActive, onSent }: AgentComposerProps) {
  // Selects just a boolean from the store. Whenever another brain is active, or none, the
  // BrainHint appears under the field.
  const isOnCloudBrain = useCompanionState((state) => state.brain.activeBrainId === 'cloud');
  const [text, setText] = useState('');
  // Starts out ticked and is not reset after a send, so the user's choice holds for the next spark
  // while this composer stays mounted.
  const [includesScreen, setIncludesScreen] = useState(true);
  const fieldRef = useAutoFocus(isActive);
  // The callback runs only once an agent id has come back, so a start that was declined or failed
  // leaves the text in the field for another try.
  const { start, canStart, isSending, problem } = useSparkStart(brainSupport !== 'none', (agentId) => {
    setText('');
    onSent(agentId);
  });

  function startOnEnter(event: KeyboardEvent) {
    // Plain Enter starts the spark and Shift+Enter falls through to the textarea as a line break.
    // With the meta key held, Enter starts it even if Shift is down.
    if (!isEnter(event) || (event.shiftKey && !event.metaKey)) return;
    event.preventDefault();
    // No check for empty text or a pending start is needed here, since start makes both itself. It
    // also catches a failed request, so the promise can be dropped.
    void start(text, includesScreen);
  }

  // Replaces whatever was typed, then moves the focus to the field so that the user can edit the
  // example before starting it.
  function fillWith(task: string) {
    setText(task);
    fieldRef.current?.focus();
  }

  return (
    <div className="min-h-0 flex-1 overflow-y-auto px-9 pb-6">
      {isEmptyState ? <Welcome /> : <Heading />}
      <div className="mt-5 rounded-2xl border border-white/12 bg-black/25 transition-colors duration-200 has-[textarea:focus]:border-pavu-periwinkle/70">
        <textarea
          ref={fieldRef}
          rows={isEmptyState ? 2 : 3}
          aria-label={placeholder}
          placeholder={placeholder}
          value={text}
          onChange={({ target }) => setText(target.value)}
          onKeyDown={startOnEnter}
          className="block w-full select-text resize-none px-4 pt-3.5 text-[14px] leading-6 outline-none"
        />
        <div className="flex items-center justify-between py-2.5 pr-2.5 pl-4">
          <Checkbox
            isChecked={includesScreen}
            onChange={setIncludesScreen}
            className="text-[12px] text-pavu-text-secondary"
          >
            Include what's on my screen
          </Checkbox>
          <Button size="sm" disabled={!canStart || !text.trim()} onClick={() => start(text, includesScreen)}>
            <SparkIcon size={13} /> {isSending ? 'Starting…' : 'Start'}
          </Button>
        </div>
      </div>
      {!isOnCloudBrain && <BrainHint brainSupport={brainSupport} className="mt-2" />}
      {problem && (
        <p role="alert" className="mt-2 px-1 text-[12px] text-pavu-warning">
          {problem}
        </p>
      )}
      <PaneSectionLabel className={clsx('mt-6 mb-2.5', isEmptyState && 'justify-center')}>
        {isEmptyState ? 'Or start with one of these' : 'Try one'}
      </PaneSectionLabel>
      {isEmptyState ? (
        <ExampleCards isDisabled={!canStart} onStart={(task) => start(task, includesScreen)} />
      ) : (
        <ExampleRows onPick={fillWith} />
      )}
    </div>
  );
}

function Welcome() {
  return (
    <header className="flex flex-col items-center pt-3 text-center">
      <PavuMark size={36} />
      <h1 className="mt-3.5 font-semibold text-[24px] leading-8 tracking-tight">Hand Pavu something to work on</h1>
      <p className="mt-1.5 max-w-115 text-balance text-[14px] text-pavu-text-secondary leading-[21px]">
        Research, lists, small builds. A spark works in the background while you keep going, and Pavu tells you when
        it's done.
      </p>
    </header>
  );
}

function Heading() {
  return (
    <header>
      <h1 className="font-semibold text-[22px] leading-7 tracking-tight">New spark</h1>
      <p className="mt-1.5 text-[14px] text-pavu-text-secondary leading-[21px]">
        Describe the task and what you'd like back. It works on its own until it's done.
      </p>
    </header>
  );
}
