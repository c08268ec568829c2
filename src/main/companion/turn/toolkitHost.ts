/*
 * Builds the one object through which the brain's tools reach the companion. Most entries pass a
 * call on to the part that owns the work, looked up at the time of the call. Tools that depend on
 * sign-in or availability check it first and answer with an error text, which the brain can read,
 * instead of throwing.
 */
import { toolError } from '@main/brain/tools/toolResult';
import { runMeetingsTool } from '@main/meetings/tools/runMeetingsTool';
import { runPlaceTool } from '@main/places/tools/runPlaceTool';
import type { ToolkitHost } from '@main/toolkit/toolkitHost';
import { areMeetingsAvailable } from '../availability';
import type { CompanionManager } from '../companionManager';
import { giveToDesk } from '../desk/giveToDesk';
import { prepareIntegrationCall } from '../integrations/integrationsWiring';
import { refineTarget } from '../screen/refineTarget';
import { sparkHandOffs } from '../sparks/sparkHandOffs';

/** What the brain's tools may ask of the companion. */
export function toolkitHostOf(companion: CompanionManager): ToolkitHost {
  return {
    actionGate: companion.actionGate,
    emitOverlayEvent: (event) => companion.drawings.emitOverlayEvent(event),
    setHomeDisplay: (bounds) => companion.orbHome.setHomeDisplay(bounds),
    recordToolUse: (summary) => companion.turns.recordToolUse(summary),
    scheduleAtSpokenOffset: (...cue) => companion.speaker.scheduleAtSpokenOffset(...cue),
    getLatestScreenCaptures: () => companion.screenContext.getLatestScreenCaptures(),
    refreshScreenCaptures: () => companion.screenContext.refreshScreenCaptures(),
    // A model client is built for each call, so the refinement goes by the brain settings of that
    // moment.
    refineTarget: (target) => refineTarget(target, companion.brainSettings.buildActiveModelClient()),
    isScreenLocked: () => companion.absence.isScreenLocked,
    setActing: (isActing) => companion.turns.setActing(isActing),
    prepareForSyntheticInput: () => companion.overlayWindowManager.prepareForSyntheticInput(),

    // A getter, so each access reads the companion's current store. Copying this host with a
    // spread would run it once and freeze the result.
    get memoryStore() {
      return companion.memoryStore;
    },
    forgetFact: (id) => companion.memory.forgetMemoryItem('fact', id),
    noteMemoryWritten: () => companion.tourManager.handleMemoryWritten(),
    startWatching: (title) => companion.watching.startWatching(title),

    // Sign-in is checked on each call, as the user may sign out after the host was built.
    runPlaceTool: ({ type, input }) =>
      companion.account.isSignedIn
        ? runPlaceTool(companion.placesManager, type, input)
        : toolError('The map is not available while signed out.'),
    prepareIntegrationCall,

    // Goes by the same availability check that decides whether a turn is told of meetings, but on
    // the state at the time of the call.
    runMeetingsTool: (call) =>
      areMeetingsAvailable(companion.getState())
        ? runMeetingsTool(companion.meetingsManager, call)
        : toolError('Meeting notes and tasks are not available.'),

    runWhisperTool: (call) => companion.whisperControls.runWhisperTool(call),

    giveToDesk: (job) => giveToDesk(companion, job),

    ...sparkHandOffs(companion),
  };
}
