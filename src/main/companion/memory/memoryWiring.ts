/*
 * Joins memory, dreaming and watching to the rest of the companion. The hosts give dreaming and
 * watching the few things they need from it, read anew at each call, and the wiring turns account,
 * turn and activity events into memory work. An answered turn of the user ends up here as a
 * recorded moment, tied to the facts it told.
 */
import { toldFactEntry } from '@common/memory/toldFacts';
import type { DreamSchedulerHost } from '@main/memory/dreaming/dreamScheduler';
import { rememberedFactIds } from '@main/memory/memoryTools';
import type { WatchingHost } from '@main/memory/watching/watchingFlow';
import type { CompanionManager } from '../companionManager';

export function dreamHostOf(companion: CompanionManager): DreamSchedulerHost {
  return {
    getState: () => companion.getState(),
    updateState: (changes) => companion.store.updateState(changes),
    buildActiveModelClient: () => companion.brainSettings.buildActiveModelClient(),
    isTurnRunning: () => companion.turns.isRunning,
    lastTurnFinishedAt: () => companion.turns.lastTurnFinishedAt,
  };
}

export function watchingHostOf(companion: CompanionManager): WatchingHost {
  return {
    getState: () => companion.getState(),
    buildActiveModelClient: () => companion.brainSettings.buildActiveModelClient(),
    // Clears the way for a demonstration. Other activity is stopped only when asked for, but the
    // wind-down timers are cancelled in any case, before the overlay comes up, so that none left
    // over from earlier runs out during it.
    prepareToWatch({ shouldStopEverything }) {
      companion.openConversation.exitOpenConversation();
      if (shouldStopEverything) companion.interruptions.stopEverything('new-question');
      companion.windDown.cancelWindDownTimers();
      companion.overlay.showForInteraction();
    },
    noteHeard: (lastTranscript) => companion.store.updateState({ lastTranscript }),
    speakStandalone(text) {
      // The user may ask something while a demonstration is written down, and that answer keeps its caption.
      if (companion.turns.isRunning) companion.speaker.speakAside(text);
      else companion.speaker.speakStandalone(text);
    },
    showCaption: (text) => companion.speaker.showCaption(text),
    scheduleWindDown: () => companion.windDown.scheduleWindDown(),
    recomputeVoiceState: () => companion.activity.recomputeVoiceState(),
    isDictationInProgress: () => companion.activity.isDictating,
    isSpeaking: () => companion.speechOutput.isSpeaking,
    isScreenLocked: () => companion.absence.isScreenLocked,
  };
}

export function wireMemory({ memory, dreaming, watching, account, turns, activity }: CompanionManager): void {
  account
    .on('switchesApplied', () => memory.followAccountAndConfig())
    .on('signedOut', () => watching.cancelWatching('signed out'))
    .on('userChanged', () => {
      // A running dream has read the previous user's memory, so it is dropped before memory turns
      // to the next user.
      dreaming.dropRunningPass();
      memory.forgetUser();
    });
  turns
    .on('toolUsed', () => void memory.refreshMemoryStats())
    .on('answered', ({ request, appName, userText, spokenText, toolsUsedThisTurn, stats }) => {
      // A request to forget something repeats it.
      if (request.kind !== 'user' || request.whisper || stats.tools.includes('forget')) return;
      // The facts told in this turn go in as entries beside the tool names. They let a later
      // request to forget a fact find the moment that told it, even when the words differ.
      const toolsUsed = [...rememberedFactIds(stats.toolCalls).map(toldFactEntry), ...toolsUsedThisTurn];
      memory.recordEpisode({ appName, userText, pavuText: spokenText, toolsUsed });
    });
  // Whether narration may be listened to depends on what else goes on, so it is checked again each
  // time the activity is worked out.
  activity.on('recomputed', () => watching.syncNarrationListening());
}
