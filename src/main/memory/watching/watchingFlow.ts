/*
 * Takes one demonstration from the request to the saved procedure, as a state machine that goes
 * from idle to watching to compiling and back. Speech comes in from the hands-free listener or
 * push-to-talk and starts, narrates, ends or cancels it, while the recorder gathers what the user
 * does. When the user or the time limit ends it, finishWatching has the recording written down and
 * speaks the line that comes back. The phase is the shared state that decides what an utterance
 * means, and enter keeps the narration listener and the host's voice state in step with it.
 */
import type { CompanionState } from '@common/companion/companionState';
import { errorMessage } from '@common/errors';
import { redactSecrets } from '@common/redactSecrets';
import { spokenHintForUnavailableBrain } from '@main/brain/brainErrors';
import type { ModelClient } from '@main/brain/modelClient';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { analytics } from '@main/shell/analytics/analytics';
import type { WatchingProperties } from '@main/shell/analytics/eventProperties';
import { accountService } from '@main/shell/cloud/accountService';
import type { OpenConversationListener } from '@main/voice/listening/openConversationListener';
import { normalizePavuName } from '@main/voice/vocabulary/pavuName';
import type { MemoryHost } from '../memoryHost';
import { countEvents, type Demonstration } from './demonstration';
import { wholeSeconds } from './demonstrationLog';
import { DemonstrationRecorder } from './recording/demonstrationRecorder';
import { cancelWatchingPattern, matchWatchRequest, stopWatchingPattern } from './watchingPhrases';
import { watchingCaptions, watchingLines, watchingResults } from './watchingTexts';
import { type Scribe, writeDownDemonstration } from './writeDownDemonstration';

export type WatchingPhase = 'idle' | 'watching' | 'compiling';
type WatchingTrigger = WatchingProperties['trigger'];

export interface WatchingHost {
  getState(): CompanionState;
  buildActiveModelClient(): ModelClient | null;
  /** Leaves open conversation, ends the wind-down and brings the orb out. */
  prepareToWatch(options: { shouldStopEverything: boolean }): void;
  noteHeard(text: string): void;
  speakStandalone(text: string): void;
  /** In place of whatever the caption was pacing out. */
  showCaption(text: string): void;
  scheduleWindDown(): void;
  recomputeVoiceState(): void;
  isDictationInProgress(): boolean;
  isSpeaking(): boolean;
  isScreenLocked(): boolean;
}

interface StartOptions {
  /**
   * Left out when the brain's tool asks; startWatching then takes it as 'tool'.
   */
  trigger?: WatchingTrigger;
  firstNarration?: string | null;
}

/** "Watch this": the user does a task once and talks about it, and Pavu writes it down as a procedure. */
export class WatchingFlow {
  private phase: WatchingPhase = 'idle';
  /**
   * Kept from the start, so that the outcome tracked later carries the same trigger as 'started'.
   */
  private watchingTrigger: WatchingTrigger = 'push_to_talk';
  private readonly demonstrationRecorder = new DemonstrationRecorder();

  constructor(
    private readonly memory: Pick<MemoryHost, 'memoryStore' | 'refreshMemoryStats'>,
    private readonly narrationListener: OpenConversationListener,
    private readonly host: WatchingHost,
  ) {
    // Subscribed once for the life of the flow; what is heard outside a demonstration is dropped
    // by the phase check in handleNarration.
    narrationListener.on('utterance', (text) => this.handleNarration(text, 'hands_free'));
    this.demonstrationRecorder
      .on('warning', () => host.speakStandalone(watchingLines.oneMoreMinute))
      .on('timeUp', () => void this.finishWatching('time_up'));
  }

  get watchingPhase(): WatchingPhase {
    return this.phase;
  }

  /**
   * Ends everything without a word. The phase is set directly, not through enter, so the host is
   * not asked to recompute its voice state. A finishWatching that is still awaiting its result
   * finds the phase changed and leaves without speaking.
   */
  stop(): void {
    this.phase = 'idle';
    this.demonstrationRecorder.cancel();
    this.narrationListener.stop();
  }

  /** Whether the words asked for it. If so they are used up, also when watching cannot start. */
  tryStartWatchingFromSpeech(text: string, trigger: Exclude<WatchingTrigger, 'tool'>): boolean {
    const request = matchWatchRequest(text);
    if (request) this.startWatching(request.title, { trigger, firstNarration: request.firstNarration });
    return request !== null;
  }

  /** When its tool asks, the brain does the talking; otherwise Pavu has lines of its own. */
  startWatching(givenTitle: string | null, { trigger = 'tool', firstNarration }: StartOptions = {}): ToolResult {
    const isFromSpeech = trigger !== 'tool';
    const refusal = this.refusalToStart();
    // Only some refusals carry a line: a spoken request while signed out or already watching
    // starts nothing and gets no reply, whereas the tool gets a result in each case.
    if (refusal) {
      if (isFromSpeech && refusal.line) this.host.speakStandalone(refusal.line);
      return refusal.result;
    }

    // Redacted before it reaches the recorder, the log and the spoken line.
    const title = givenTitle && redactSecrets(givenTitle);
    this.watchingTrigger = trigger;
    // The order matters: open conversation is left before enter turns the narration listener on,
    // and the recorder is already running by then, so an utterance that comes in at once has a
    // recording to go to.
    this.host.prepareToWatch({ shouldStopEverything: isFromSpeech });
    this.demonstrationRecorder.start(title);
    if (firstNarration) this.demonstrationRecorder.addNarration(firstNarration);
    this.enter('watching');
    this.track('started');
    console.log(`👀 Watching${title ? ` ("${title}")` : ''}`);
    if (isFromSpeech) this.host.speakStandalone(watchingLines.start(title));
    return watchingResults.started;
  }

  handleNarration(rawText: string, source: 'hands_free' | 'push_to_talk'): void {
    // The name is normalized first because the stop and cancel patterns accept an optional "pavu"
    // in front of the phrase.
    const text = normalizePavuName(rawText).trim();
    if (this.phase !== 'watching' || !text) return;
    this.host.noteHeard(text);
    // Both patterns match a whole utterance only, so "that's it" ends the demonstration while
    // "that's it for today" falls through and is recorded as narration.
    if (cancelWatchingPattern.test(text)) {
      this.cancelWatching('the user said so');
      this.host.speakStandalone(watchingLines.cancelled);
    } else if (stopWatchingPattern.test(text)) {
      void this.finishWatching('user');
    } else {
      console.log(`👀 Heard (${source}): ${redactSecrets(text)}`);
      this.demonstrationRecorder.addNarration(text);
    }
  }

  /** Push-to-talk needs the microphone; the next change of the voice state gives it back. */
  yieldMicrophone(): void {
    this.narrationListener.stop();
  }

  /** After every change of the voice state. The listener is deaf while Pavu speaks, so that it never hears itself. */
  syncNarrationListening(): void {
    // A locked screen silences the listener but leaves the phase alone, so the first sync after
    // unlocking resumes listening. During dictation neither branch applies, which lets the stop in
    // yieldMicrophone stand. Otherwise start is called on each sync, even when already listening,
    // so it has to tolerate that.
    if (this.phase !== 'watching' || this.host.isScreenLocked()) {
      if (this.narrationListener.isListening) this.narrationListener.stop();
    } else if (!this.host.isDictationInProgress()) {
      this.narrationListener.start();
      this.narrationListener.setPaused(this.host.isSpeaking());
    }
  }

  showWatchingCaption(): void {
    if (this.phase !== 'idle') this.host.showCaption(watchingCaptions[this.phase]);
  }

  /** A demonstration that is already being written down goes on. */
  cancelWatching(reason: 'the user said so' | 'signed out' | 'memory paused'): void {
    if (this.phase !== 'watching') return;
    // Read before cancel() below discards the recording that these figures describe.
    const { elapsedMs, clickCount } = this.demonstrationRecorder;
    this.track('cancelled', { duration_seconds: wholeSeconds(elapsedMs), clicks: clickCount });
    this.demonstrationRecorder.cancel();
    this.host.showCaption('');
    this.enter('idle');
    this.host.scheduleWindDown();
    console.log(`👀 Stopped watching (${reason})`);
  }

  /**
   * The first obstacle found is the one reported, and null means watching can start. A phase other
   * than idle doubles as the key of its result, so 'watching' and 'compiling' each need an entry
   * in watchingResults.
   */
  private refusalToStart(): { result: ToolResult; line?: string } | null {
    const { account, brain } = this.host.getState();
    if (!account.isSignedIn) return { result: watchingResults.signedOut };
    if (this.phase !== 'idle') return { result: watchingResults[this.phase] };
    if (!this.memory.memoryStore) return { result: watchingResults.memoryPaused, line: watchingLines.memoryPaused };
    // Built only to learn whether a brain is available; the client that does the writing is built
    // anew when the demonstration ends.
    if (this.host.buildActiveModelClient()) return null;
    return {
      result: watchingResults.noBrain,
      line: spokenHintForUnavailableBrain[brain.unavailableReason ?? 'needs-key'],
    };
  }

  private async finishWatching(reason: 'user' | 'time_up'): Promise<void> {
    // Leaving 'watching' before the first await makes handleNarration ignore further words, so
    // saying "that's it" twice does not finish twice.
    this.enter('compiling');
    this.showWatchingCaption();
    // Gathered before the awaits, so that a change of account during the writing can be told from
    // the user who gave the demonstration.
    const scribe: Scribe = {
      modelClient: this.host.buildActiveModelClient(),
      memoryStore: this.memory.memoryStore,
      isSameUser: accountService.noteUser(),
      onMemoryChanged: () => void this.memory.refreshMemoryStats(),
    };
    const demonstration = await this.demonstrationRecorder.stop();
    // Without a demonstration from the recorder there is nothing to conclude, and the flow returns
    // to idle silently.
    const closingLine = demonstration && (await this.conclude(demonstration, reason, scribe));
    // While compiling, cancelWatching does nothing, so a changed phase here means that stop() ran
    // during the awaits.
    const hasPavuQuit = this.watchingPhase !== 'compiling';
    if (hasPavuQuit) return;
    this.enter('idle');
    if (closingLine) this.host.speakStandalone(closingLine);
  }

  /** Gives the line that Pavu says about the outcome. Never fails. */
  private async conclude(demonstration: Demonstration, reason: string, scribe: Scribe): Promise<string> {
    const { startedAt, endedAt, events, captures } = demonstration;
    const seconds = wholeSeconds(endedAt - startedAt);
    const clicks = countEvents(events, 'click');
    const lines = countEvents(events, 'said');
    const details = { duration_seconds: seconds, clicks, narration_lines: lines };
    console.log(
      `👀 Done watching (${reason}): ${seconds}s, ${clicks} clicks, ${lines} lines said, ${captures.length} screenshots`,
    );

    // Speech and app switches alone make no procedure: five remarks and two switches end here, one
    // click among them does not. An empty list ends here too, since every() holds for it.
    if (events.every(({ kind }) => kind === 'said' || kind === 'app')) {
      this.track('cancelled', details);
      return watchingLines.nothingDone;
    }
    try {
      const confirmation = await writeDownDemonstration(demonstration, scribe);
      this.track('saved', details);
      return confirmation;
    } catch (error) {
      // The error stops here and becomes a spoken line, so finishWatching still gets back to idle.
      console.warn('⚠️ Could not write down the demonstration:', errorMessage(error));
      this.track('failed', details);
      analytics.captureError(error, { feature: 'watching' });
      return watchingLines.failed;
    }
  }

  /**
   * The phase is set first because syncNarrationListening reads it to decide whether to listen.
   */
  private enter(phase: WatchingPhase): void {
    this.phase = phase;
    this.syncNarrationListening();
    this.host.recomputeVoiceState();
  }

  private track(outcome: WatchingProperties['outcome'], details: Partial<WatchingProperties> = {}): void {
    // Outcome and trigger come after the spread, so details cannot override them.
    analytics.trackWatching({ ...details, outcome, trigger: this.watchingTrigger });
  }
}
