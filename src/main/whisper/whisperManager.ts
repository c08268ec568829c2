/*
 * Ties call detection, calendar, listening, replies and history into one session at a time and
 * publishes a full state snapshot on changes. A session begins with `start`, called by the user or
 * by `handleCallSeen`; the other side's segments may trigger suggestions; and stops and self-ended
 * listening both go through `endSession`, which stores the record and clears the session. Answers
 * come back from the host by reply id, and those for a reply that is closed or gone are ignored.
 * `this.session` is the shared truth: methods check it because it can change during a wait.
 */
import { EventEmitter } from 'node:events';
import { secondMs } from '@common/durations';
import type { StartOutcome } from '@common/startOutcome';
import { cutTo } from '@common/text';
import type { CallListeningState, CallSegment } from '@common/whisper/callListening';
import type { WhisperNudge, WhisperReply, WhisperReplySource } from '@common/whisper/whisperSession';
import {
  isAutoSuggestOn,
  type WhisperFormat,
  type WhisperLens,
  type WhisperSettings,
  whisperLensLabels,
} from '@common/whisper/whisperSettings';
import { emptyWhisperState, type WhisperState } from '@common/whisper/whisperState';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { Timer } from '@main/shell/timing';
import { CalendarArming, type CallCalendar } from './calendar/calendarArming';
import { lensForEvent } from './calendar/lensForEvent';
import { CallWatcher } from './detection/callWatcher';
import type { DetectedCall } from './detection/detectCall';
import { SessionHistory, type SessionHistoryHost } from './history/sessionHistory';
import { CallListener, type CallListenerHost } from './listening/callListener';
import { LiveSession } from './liveSession';
import { nudgePrompts } from './prompts/guidance';
import { formatWhisperBlock } from './prompts/whisperBlock';
import { deservesSuggestion } from './questions';
import { withReason } from './withReason';

const maximumPrepLength = 20_000;
const autoSuggestGapMs = 10 * secondMs;
/**
 * How long the other side's unfinished words wait before a recall starts on them.
 */
const prefetchStillnessMs = 350;

export interface WhisperManagerHost extends CallListenerHost, SessionHistoryHost {
  calendar: CallCalendar;
  isAvailable(): boolean;
  /** Answers silently, through `appendReplyText` and then `finishReply` or `failReply`. */
  runReplyTurn(reply: WhisperReply, prompt: string): void;
  speak(line: string): void;
  /** Starts a recall about the other side's words, so that the next whisper finds it ready. */
  prefetchMemory(text: string): void;
}

/**
 * `source` goes no further than the log line. Without a `lens` the current one stays.
 */
interface StartRequest {
  source: 'panel' | 'tool' | 'hotkey' | 'auto';
  lens?: WhisperLens;
}

/** Runs the sessions of silent help during a call, from the call's first sighting to its write-up. */
export class WhisperManager extends EventEmitter<{ change: [WhisperState]; startFailed: [message: string] }> {
  readonly callListener: CallListener;
  readonly callWatcher: CallWatcher;
  readonly arming: CalendarArming;
  readonly history: SessionHistory;

  private session: LiveSession | null = null;
  /**
   * Taken from the settings once, when the manager is created. A later change of the defaults
   * leaves the current lens and format alone.
   */
  private lens = this.settings.defaultLens;
  private format = this.settings.defaultFormat;
  private prep = '';
  /**
   * Makes the gap before the first suggestion infinite, so it is not held back.
   */
  private lastAutoSuggestAt = -Infinity;
  private isShutDown = false;
  private readonly prefetchTimer = new Timer();

  constructor(private readonly host: WhisperManagerHost) {
    super();
    const emitChange = () => this.emitChange();
    this.history = new SessionHistory(host).on('change', emitChange);
    this.callListener = new CallListener(host)
      .on('change', (listening) => this.handleListeningChange(listening))
      .on('segment', (segment) => this.handleSegment(segment))
      .on('stoppedByItself', (reason, transcript) => this.endSession(reason, transcript));
    this.callWatcher = new CallWatcher().on('change', emitChange).on('callSeen', (call) => this.handleCallSeen(call));
    this.arming = new CalendarArming(host.calendar, { isOnCall: () => this.isOn, speak: (line) => host.speak(line) });
    this.arming.on('change', emitChange);
  }

  get settings(): WhisperSettings {
    return getSetting('whisperSettings');
  }

  /**
   * Already false while a session is ending, although `session` is still set. A `stop` called from
   * a change handler at that point therefore does nothing.
   */
  get isOn(): boolean {
    return this.session !== null && this.session.phase !== 'ending';
  }

  get state(): WhisperState {
    const { lens, format, prep } = this;
    // Later spreads win: the empty state fills in what a missing session cannot give, and the live
    // session overrides it.
    return {
      ...emptyWhisperState(this.settings),
      ...this.session?.state,
      // Between sessions this is idle, but still tells why the last one could not start or go on.
      listening: this.callListener.state,
      lens,
      format,
      prep,
      isAvailable: this.host.isAvailable(),
      offer: this.callWatcher.offer,
      armedEvent: this.arming.armedEvent,
      hasCalendar: this.host.calendar.isConnected(),
      history: this.history.sessions,
      lastSession: this.history.lastSession,
    };
  }

  async start({ source, lens = this.lens }: StartRequest): Promise<StartOutcome> {
    if (!this.host.isAvailable()) return { isStarted: false, message: 'Sign in to use Whisper.' };
    if (this.isOn) return { isStarted: true, message: "Whisper's already on." };
    const session = new LiveSession();
    // Set before the wait below, so that a second `start` sees a session under way and does not
    // open another capture.
    this.session = session;
    this.lens = lens;
    this.callWatcher.dismissOffer();
    this.history.dismissEndCard();

    const listening = await this.callListener.start();
    // Compares the object itself, because the user may have stopped this session and started
    // another during the wait; a check for null would take the new one for this one.
    if (this.session !== session) return { isStarted: false, message: 'Whisper was stopped before it had started.' };
    if (!listening.isStarted) {
      // `endSession` is not used here, as there is nothing to record. The state keeps the
      // listener's error for the panel.
      this.forgetSession();
      this.emit('startFailed', listening.message);
      return listening;
    }
    session.goOn();
    this.emitChange();
    console.log(`🤫 Whisper on (${source}, ${whisperLensLabels[this.lens]})`);
    const message = this.callListener.state.isSystemAudioCaptured
      ? 'Whispering. I can hear both sides.'
      : "Whispering, but I can only hear your side: the call's audio isn't reaching me.";
    return { isStarted: true, message };
  }

  stop(reason?: string): string {
    if (!this.isOn) return "Whisper isn't on.";
    // The transcript is read here, before `endSession` stops the listener. A reason shows in the
    // answer, as in "Whisper's off (signed out)."
    this.endSession(reason, this.callListener.transcript);
    return `${withReason("Whisper's off", reason)}.`;
  }

  /** With a nudge, `text` is only what the panel shows. */
  ask(text: string, source: WhisperReplySource, nudge: WhisperNudge | null = null): void {
    const shownPrompt = text.trim();
    if (!this.session || !shownPrompt) return;
    const theirLine = this.callListener.transcript.findLast(({ speaker }) => speaker === 'them');
    // Nudges refer to the other side's last line, except `screen`, which is about what the user
    // sees. Typed questions carry no line.
    const about = nudge && nudge !== 'screen' ? (theirLine?.text ?? null) : null;
    const reply = this.session.addReply({ prompt: shownPrompt, nudge, source, about });
    // Goes out before the turn begins, so the panel shows the waiting reply before any words come
    // in.
    this.emitChange();
    this.host.runReplyTurn(reply, nudge ? nudgePrompts[nudge] : shownPrompt);
  }

  nudge(nudge: WhisperNudge, source: WhisperReplySource = 'pill'): void {
    // Shows the prompt without its closing ", as me"; prompts that end otherwise are shown whole.
    // `ask` still sends the brain the full one.
    this.ask(nudgePrompts[nudge].replace(/, as me\.$/, '.'), source, nudge);
  }

  appendReplyText(replyId: string, delta: string): void {
    if (this.session?.appendReplyText(replyId, delta)) this.emitChange();
  }

  finishReply(replyId: string): void {
    if (this.session?.finishReply(replyId)) this.emitChange();
  }

  failReply(replyId: string, error: string): void {
    if (this.session?.finishReply(replyId, error)) this.emitChange();
  }

  dismissReply(): void {
    if (this.session?.dismissReply()) this.emitChange();
  }

  /** What goes with every turn of the brain during a session. */
  contextBlock(): string {
    // Empty outside a session, so ordinary turns of the brain carry nothing about calls.
    return this.isOn ? `${formatWhisperBlock(this.state)}\n${this.callListener.formatCallBlock()}` : '';
  }

  setLens(lens: WhisperLens): void {
    this.lens = lens;
    this.emitChange();
  }

  setFormat(format: WhisperFormat): void {
    this.format = format;
    this.emitChange();
  }

  setPrep(text: string): void {
    this.prep = cutTo(text, maximumPrepLength);
    this.emitChange();
  }

  setPaused(isPaused: boolean): void {
    // A repeated value is dropped here, since pausing twice would move the session's `pausedAt`
    // and announce a change that is none.
    if (!this.session || this.session.state.isPaused === isPaused) return;
    this.session.setPaused(isPaused);
    this.callListener.setPaused(isPaused);
    this.emitChange();
  }

  setSettings(changes: Partial<WhisperSettings>): void {
    setSetting('whisperSettings', { ...this.settings, ...changes });
    this.emitChange();
  }

  /** For when the account or the connected apps have changed. */
  refresh(): void {
    // After a shutdown nothing may start the watcher again, however late an account change comes
    // in.
    if (this.isShutDown) return;
    if (this.host.isAvailable()) {
      this.callWatcher.start();
      this.arming.refresh();
    } else {
      this.standDown('signed out');
    }
    this.emitChange();
  }

  shutdown(): void {
    // Set first, so that a refresh set off by the changes of the stand-down cannot undo it. The
    // history closes last, because the ending session is still added to it.
    this.isShutDown = true;
    this.standDown('quitting');
    this.history.close();
  }

  private standDown(reason: string): void {
    this.callWatcher.stop();
    this.arming.stop();
    this.stop(reason);
  }

  private endSession(reason: string | undefined, transcript: readonly CallSegment[]): void {
    const { session } = this;
    if (!session) return;
    // From here `isOn` is false and `contextBlock` is empty, while `state` still shows the
    // session's replies.
    session.phase = 'ending';
    this.emitChange();
    this.callListener.stop(reason);

    const { keepTranscripts } = this.settings;
    // The record carries the transcript even when it is not to be kept, with `hasTranscript`
    // false; the history gets the setting beside it. A session without lines or answered replies
    // is not added at all.
    const record = session.finish(this.lens, transcript, keepTranscripts);
    // The end card is there before the session is gone, so that the panel turns into it instead of starting afresh.
    if (record.transcript.length > 0 || record.replies.length > 0) this.history.add(record, keepTranscripts);
    this.forgetSession();
    console.log(withReason(`🤫 Whisper off after ${Math.round(record.durationSeconds / 60)} min`, reason));
  }

  private forgetSession(): void {
    this.session = null;
    // A recall still waiting on unfinished words must not start after the session has ended.
    this.prefetchTimer.stop();
    // The listener outlives the session, so a pause left on would make the next one deaf.
    this.callListener.setPaused(false);
    this.emitChange();
  }

  private handleListeningChange({ interim }: CallListeningState): void {
    if (interim.them) this.prefetchTimer.start(prefetchStillnessMs, () => this.host.prefetchMemory(interim.them));
    this.emitChange();
  }

  private handleSegment({ speaker, text }: CallSegment): void {
    if (speaker !== 'them') return;
    // The finished line replaces the unfinished words, so their waiting recall is dropped and one
    // starts at once on the full text.
    this.prefetchTimer.stop();
    this.host.prefetchMemory(text);

    // Blocked while a reply is streaming, or within 10 seconds of the last suggestion: after one
    // at 3 s, a question at 6 s gets none, and one at 13 s may. Typed questions and nudges do not
    // move this clock.
    const isFree = !this.session?.state.isThinking && Date.now() - this.lastAutoSuggestAt >= autoSuggestGapMs;
    if (!isFree || !isAutoSuggestOn(this.settings, this.lens) || !deservesSuggestion(text)) return;
    this.lastAutoSuggestAt = Date.now();
    // The panel shows these two words, while the `answer` nudge supplies the real prompt and the
    // line it is about.
    this.ask('Suggested answer', 'auto', 'answer');
  }

  /** A call that is first seen during a session is that session's, and is not offered once the user has stopped it. */
  private handleCallSeen({ appName }: DetectedCall): void {
    if (this.isOn) return;
    // Brought up to date before it is read, because the event decides between starting, with its
    // lens, and merely offering.
    this.arming.updateArmedEvent();
    const event = this.arming.armedEvent;
    if (!event && !this.settings.autoStartOnCall) {
      this.callWatcher.showOffer(appName);
      return;
    }
    console.log(`🤫 Call seen in ${appName}${event ? ` (armed for "${event.title}")` : ''}: whispering`);
    // An undefined lens falls back to the current one through the default in `start`. The result
    // is not awaited; a failure to listen reaches the user as `startFailed`.
    void this.start({ source: 'auto', lens: event ? lensForEvent(event) : undefined });
  }

  private emitChange(): void {
    // Builds the whole state anew for each event, so listeners need not merge partial changes.
    this.emit('change', this.state);
  }
}
