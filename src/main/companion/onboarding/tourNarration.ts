/*
 * Holds the tour's lines in a queue and speaks them one at a time, once both the user and the
 * companion are quiet. A short tick drives this: it follows the line being spoken, or else drops
 * or starts the one at the front, and stops when nothing is left. The first sound of a line
 * schedules its cues by their place in the words. When the speech ends, cues that have not run yet
 * do so before the line's onSpoken, so the tour hears of a finished line last.
 */
import { localizeShortcutPhrase } from '@common/companion/pushToTalkKeys';
import { secondMs } from '@common/durations';
import { cutTo } from '@common/text';
import { stripVoiceCues } from '@common/voice/voiceMarkup';
import { chooseWording, cueDelayMs, lineDueAt } from '@main/onboarding/tour/lineTiming';
import type { TourCue, TourLine } from '@main/onboarding/tour/tourLine';
import { allTourLineTexts } from '@main/onboarding/tour/tourScript';
import { TourVoiceCache } from '@main/onboarding/tour/tourVoiceCache';
import { Timer } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const narrationTickMs = 60;
const noAudioLimitMs = 6 * secondMs;
const loggedCharacters = 36;
/**
 * The first line has no predecessor and its end time is 0, so its gap would be the whole clock
 * value. This limit keeps such gaps out of the log.
 */
const longestLoggedGapMs = 15 * secondMs;

interface QueuedTourLine {
  line: TourLine;
  queuedAt: number;
  /** By wording. */
  clips: Map<string, Uint8Array>;
}

interface SpeakingTourLine extends QueuedTourLine {
  spokenText: string;
  isClip: boolean;
  startedAt: number;
  audioStartedAt: number | null;
  /**
   * Tells a voice that has yet to start from one that has finished, since isSpeaking is false in
   * both cases.
   */
  hasStartedSpeaking: boolean;
  firstUtteranceId: number;
  /** Emptied when they are scheduled. */
  unfiredCues: TourCue[];
}

/** Speaks the tour's lines in natural pauses, and fires each line's cues as the voice reaches their words. */
export class TourNarration {
  private tourLineQueue: QueuedTourLine[] = [];
  private speakingTourLine: SpeakingTourLine | null = null;
  private lastTourLineEndedAt = 0;
  /**
   * Holds cues that are scheduled but have not run. Together with the speaking line's unfiredCues
   * it covers every cue still open, and a cue is in only one of the two.
   */
  private readonly tourCueTimers = new Map<TourCue, NodeJS.Timeout>();
  private readonly tourNarrationTimer = new Timer();
  private readonly tourVoiceCache = new TourVoiceCache((text, voiceId) =>
    this.parts.speechOutput.renderKokoroClip(text, voiceId),
  );

  constructor(
    private readonly parts: CompanionParts<'store' | 'speechOutput' | 'speaker' | 'activity' | 'overlay' | 'tourDemos'>,
  ) {}

  get isNarrating(): boolean {
    return this.tourLineQueue.length > 0 || this.speakingTourLine !== null;
  }

  prepareTourVoice(): void {
    const { store, speechOutput } = this.parts;
    // Localized in the same way as a queued line's text, because clips are looked up by their
    // exact wording.
    const texts = allTourLineTexts(store.getState().agents.isEnabled).map((text) => this.localize(text));
    this.tourVoiceCache.prepare(texts, speechOutput.clipProfile);
  }

  /**
   * Clips are collected here, at queueing time, so one that is rendered later is not used for this
   * line. The scripted line is copied before its text is replaced, which leaves the script's own
   * object unchanged.
   */
  queueTourLine(scripted: TourLine): void {
    const line = { ...scripted, text: this.localize(scripted.text) };
    const clips = new Map<string, Uint8Array>();
    for (const wording of [line.text, ...(line.alternatives ?? [])]) {
      const clip = this.tourVoiceCache.clipFor(wording, this.parts.speechOutput.clipProfile);
      if (clip) clips.set(wording, clip);
    }
    this.tourLineQueue.push({ line, queuedAt: Date.now(), clips });
    if (!this.tourNarrationTimer.isRunning) this.tourNarrationTimer.repeat(narrationTickMs, () => this.narrateTour());
  }

  handleUtteranceStarted(utteranceId: number): void {
    const speaking = this.speakingTourLine;
    // If the line began when the next id was 7, a report for 6 is earlier speech and is ignored,
    // while 7 and above count.
    if (!speaking || utteranceId < speaking.firstUtteranceId) return;
    // Speech can come as several utterances. Only the first sets the time, and later ones find no
    // unfired cues left to schedule.
    speaking.audioStartedAt ??= Date.now();
    speaking.hasStartedSpeaking = true;
    this.fireTourCues(speaking);
  }

  /** A line that is cut off loses its demonstrations, but never the tour's progress. */
  cancelTourCues(): void {
    // Takes scheduled and unscheduled cues alike. The splice empties the line's list, so
    // followSpeech cannot run them a second time.
    const cues = [...this.tourCueTimers.keys(), ...(this.speakingTourLine?.unfiredCues.splice(0) ?? [])];
    for (const timer of this.tourCueTimers.values()) clearTimeout(timer);
    this.tourCueTimers.clear();
    this.parts.tourDemos.dropPendingDemo();
    // Runs function cues right away, because they carry the tour's progress; named demos are left
    // out. Timers and map are already cleared, so an action that calls back into this class finds
    // nothing pending.
    for (const { action } of cues) if (typeof action === 'function') action();
  }

  silenceTour(): void {
    const { speechOutput, speaker, activity } = this.parts;
    this.tourLineQueue = [];
    this.cancelTourCues();
    // Without a tour line in progress the voice is left alone, so other speech is not cut off.
    if (!this.speakingTourLine) return;
    // Forgetting the line here means followSpeech never sees it end, and its onSpoken is not
    // called.
    this.speakingTourLine = null;
    speaker.clearCaption();
    speechOutput.stop();
    activity.recomputeVoiceState();
  }

  /** The tour needs the orb even when the user has turned it off. */
  ensureOverlayForTour(): void {
    const { isOverlayVisible, allPermissionsGranted } = this.parts.store.getState();
    if (!isOverlayVisible && allPermissionsGranted) this.parts.overlay.showOverlay();
  }

  stop(): void {
    this.silenceTour();
    this.tourNarrationTimer.stop();
    this.tourVoiceCache.stop();
  }

  /**
   * Does one thing per tick. After an outdated line is dropped, the one behind it is looked at on
   * the next tick.
   */
  private narrateTour(): void {
    const [next] = this.tourLineQueue;
    if (this.speakingTourLine) this.followSpeech(this.speakingTourLine);
    else if (!next) this.tourNarrationTimer.stop();
    else if (next.line.isOutdated?.()) this.tourLineQueue.shift();
    else if (this.isQuietForTour(next)) this.speak(next);
  }

  private isQuietForTour({ line, clips }: QueuedTourLine): boolean {
    const { store, activity, speechOutput } = this.parts;
    const state = store.getState();
    const isUserBusy = state.isPushToTalkShortcutPressed || state.pendingActionConsent !== null;
    const isPavuBusy = state.voiceState !== 'idle' || activity.isAnswering || activity.isDictating;
    if (!state.account.isSignedIn || !state.hasCompletedOnboarding || isUserBusy || isPavuBusy) return false;

    const now = Date.now();
    // Turns a duration into a point in time: with now at 10,000 and 1,500 ms since the last
    // activity, lastActivityAt is 8,500.
    const silence = {
      lastActivityAt: now - activity.msSinceLastActivity,
      lastTourLineEndedAt: this.lastTourLineEndedAt,
    };
    return now >= lineDueAt(line, clips.size > 0 ? 'clip' : speechOutput.clipProfile.providerId, silence);
  }

  private speak(queued: QueuedTourLine): void {
    const { speaker, speechOutput } = this.parts;
    this.tourLineQueue.shift();
    this.ensureOverlayForTour();
    const spokenText = chooseWording(queued.line, speaker.lastSaid);
    const clip = queued.clips.get(spokenText);
    // Set before speakStandalone, so that a start report finds the line and firstUtteranceId is
    // read before this line takes an id. The cues are copied because splicing would otherwise
    // empty the script's own array.
    this.speakingTourLine = {
      ...queued,
      spokenText,
      isClip: clip !== undefined,
      startedAt: Date.now(),
      audioStartedAt: null,
      hasStartedSpeaking: false,
      firstUtteranceId: speechOutput.nextUtteranceIdToQueue,
      unfiredCues: [...(queued.line.cues ?? [])],
    };
    speaker.speakStandalone(spokenText, clip);
  }

  private followSpeech(speaking: SpeakingTourLine): void {
    const { isSpeaking } = this.parts.speechOutput;
    speaking.hasStartedSpeaking ||= isSpeaking;
    // Once the voice has been heard, silence means the end. Before that, only the time limit ends
    // the line: one started at 0 is still waited for at 6,000 ms and given up on the first tick
    // after it.
    const isOver = speaking.hasStartedSpeaking ? !isSpeaking : Date.now() - speaking.startedAt > noAudioLimitMs;
    if (!isOver) return;

    // Cleared before the cues and onSpoken run, so an action that silences the tour does not stop
    // the voice for a line already over.
    this.speakingTourLine = null;
    // A voice that was quicker than the estimate, or silent, must not leave cues to fire during the next line.
    for (const cue of [...this.tourCueTimers.keys(), ...speaking.unfiredCues]) this.runTourCue(cue);
    // Has to come before the end time is overwritten, since the logged gap is measured from the
    // end of the previous line.
    console.log(describeTimings(speaking, this.lastTourLineEndedAt));
    this.lastTourLineEndedAt = Date.now();
    speaking.line.onSpoken?.();
  }

  private fireTourCues({ unfiredCues, spokenText }: SpeakingTourLine): void {
    for (const cue of unfiredCues.splice(0)) {
      const timer = setTimeout(() => this.runTourCue(cue), cueDelayMs(cue, spokenText));
      this.tourCueTimers.set(cue, timer);
    }
  }

  private runTourCue(cue: TourCue): void {
    // Also reached by cues that were never scheduled or whose timer has just fired; clearing is
    // then a no-op.
    clearTimeout(this.tourCueTimers.get(cue));
    this.tourCueTimers.delete(cue);
    if (typeof cue.action === 'function') cue.action();
    else this.parts.tourDemos.playTourDemo(cue.action);
  }

  private localize(text: string): string {
    return localizeShortcutPhrase(text, this.parts.store.getState().platform);
  }
}

/**
 * For a line queued at 1,000, started at 1,400 and heard at 1,650, with the previous one ended at
 * 1,100, this logs speaking +400 ms, audio +650 ms and 550 ms of silence.
 */
function describeTimings(spoken: SpeakingTourLine, previousEndedAt: number): string {
  const { spokenText, isClip, queuedAt, startedAt, audioStartedAt } = spoken;
  const gapMs = (audioStartedAt ?? startedAt) - previousEndedAt;
  const timings = [
    `speaking +${startedAt - queuedAt} ms`,
    audioStartedAt ? `audio +${audioStartedAt - queuedAt} ms` : 'no audio',
    `end +${Date.now() - queuedAt} ms`,
    ...(gapMs < longestLoggedGapMs ? [`after ${gapMs} ms of silence`] : []),
  ];
  const words = cutTo(stripVoiceCues(spokenText), loggedCharacters);
  return `🧭 Line [${isClip ? 'clip' : 'live'}] "${words}": ${timings.join(', ')}`;
}
