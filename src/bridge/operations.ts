/*
 * Lists every message of the bridge as a row with a name, a kind and a channel, from which both
 * sides build their half. `createPavuBridge` turns each row into a method for the page, and
 * `serveOperations` puts the handlers it is given on the channels of the rows with the same names.
 * The helpers return only `{ kind, channel }`, so the type arguments guide the compiler and check
 * nothing at run time. Two rows of one kind must not share a channel, or their messages would mix;
 * rows of different kinds may, as the two on `desk:live-state` do.
 */
import type { AppAction } from '@common/actions/appAction';
import type { OverlayAction } from '@common/actions/overlayAction';
import type { ApiKeySaveResult } from '@common/brain/brainState';
import type { CompanionState } from '@common/companion/companionState';
import type { DeskAnswers, DeskDecision } from '@common/desk/deskApproval';
import type { DeskFrame, DeskLiveInput, DeskLiveState } from '@common/desk/deskLive';
import type {
  DeskFile,
  DeskFileContent,
  DeskHistoryPage,
  DeskHistoryQuery,
  DeskTask,
  DeskTaskOptions,
} from '@common/desk/deskTask';
import type { DisplayPoint } from '@common/geometry/spaces';
import type { Meeting, MeetingDetail, MeetingRange, TranscriptSegment } from '@common/meetings/meeting';
import type { VoiceEnrollmentResult } from '@common/meetings/meetingsState';
import type { AddOutcome, Task, TaskQuery } from '@common/meetings/task';
import type {
  MemoryClearResult,
  MemoryEpisode,
  MemoryExportResult,
  MemoryFact,
  MemoryItemKind,
  MemoryOverview,
} from '@common/memory/memoryRecords';
import type { OverlayEvent, OverlayInitInfo } from '@common/overlay/overlayEvent';
import type { RendererErrorReport } from '@common/pages/rendererErrorReport';
import type { PlaceDetail } from '@common/places/place';
import type { PlaceListChanges } from '@common/places/placeThing';
import type { ApiKeyProvider, ApiKeyStatuses } from '@common/shell/apiKeys';
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentCopyResult, ArtifactPreview } from '@common/sparks/agentFiles';
import type { AgentEvent } from '@common/sparks/agentsState';
import type { AudioCommand, AudioEvent } from '@common/voice/audioProtocol';
import type { WhisperSessionDetail } from '@common/whisper/whisperSession';
import { call, cloudCall, oneWay, subscription } from './operationKinds';

/** Everything that passes between the pages and the main process. Both sides take their types from here. */
export const operations = {
  onCompanionState: subscription<CompanionState>('companion:state'),
  getCompanionState: call<[], CompanionState>('companion:get-state'),
  sendAction: oneWay<[action: AppAction]>('app:action'),
  reportError: oneWay<[report: RendererErrorReport]>('app:renderer-error'),

  saveApiKey: call<[provider: ApiKeyProvider, key: string], ApiKeySaveResult>('apiKeys:save'),
  getApiKeyStatus: call<[], ApiKeyStatuses>('apiKeys:status'),

  /** Only an overlay gets an answer. */
  getOverlayInitInfo: call<[], OverlayInitInfo | undefined>('overlay:get-init-info'),
  /** Both coordinates are negative infinity once the pointer has left this display. */
  onCursorPosition: subscription<DisplayPoint>('overlay:cursor'),
  onOverlayEvent: subscription<OverlayEvent>('overlay:event'),
  /** The fade's duration in milliseconds. */
  onOverlayFadeOut: subscription<number>('overlay:fade-out'),
  sendOverlayAction: oneWay<[action: OverlayAction]>('overlay:action'),

  onAudioCommand: subscription<AudioCommand>('audio:command'),
  sendAudioEvent: oneWay<[event: AudioEvent]>('audio:event'),

  getMemoryOverview: call<[], MemoryOverview>('memory:get-overview'),
  getMemoryFactHistory: call<[], MemoryFact[]>('memory:get-fact-history'),
  getMemoryTimeline: call<[from: number, to: number], MemoryEpisode[]>('memory:get-timeline'),
  forgetMemoryItem: cloudCall<[kind: MemoryItemKind, itemId: string]>('memory:forget'),
  updateMemoryProfile: cloudCall<[markdown: string]>('memory:update-profile'),
  exportMemory: call<[], MemoryExportResult>('memory:export'),
  clearAllMemory: call<[], MemoryClearResult>('memory:clear-all'),

  getPlace: cloudCall<[placeId: string], PlaceDetail>('places:get'),
  setPlaceDark: cloudCall<[placeId: string, isDark: boolean]>('places:set-dark'),
  changePlaceList: cloudCall<[thingId: string, changes: PlaceListChanges]>('places:change-list'),
  deletePlace: cloudCall<[placeId: string]>('places:delete'),
  deletePlaceThing: cloudCall<[thingId: string]>('places:delete-thing'),
  endPlaceLoop: cloudCall<[loopId: string]>('places:end-loop'),

  /** Answers with the new spark's id. */
  spawnAgent: call<[task: string, includeScreenContext: boolean, placeId?: string | null], string | null>(
    'agents:spawn',
  ),
  getAgentDetail: call<[agentId: string], AgentDetail | null>('agents:get-detail'),
  onAgentEvent: subscription<AgentEvent>('agents:event'),
  previewAgentFile: call<[agentId: string, path: string], ArtifactPreview>('agents:preview-file'),
  /** Without a path, the whole workspace is copied. */
  copyAgentFiles: call<[agentId: string, path?: string], AgentCopyResult>('agents:copy-files'),

  setDeskVisible: oneWay<[isVisible: boolean]>('desk:set-visible'),
  /** Answers with a JPEG data URL. */
  getDeskImage: cloudCall<[kind: 'screen' | 'approval', approvalId?: string], string | null>('desk:image'),
  addDeskTask: cloudCall<[text: string, options?: DeskTaskOptions], DeskTask>('desk:add-task'),
  decideDeskApproval: cloudCall<[approvalId: string, decision: DeskDecision, answers?: DeskAnswers]>('desk:decide'),
  stopDeskTask: cloudCall<[taskId: string]>('desk:stop'),
  checkDeskWatch: cloudCall<[thingId: string], DeskTask>('desk:check-watch'),
  /** `null` forgets every site. */
  forgetDeskSite: cloudCall<[domain: string | null]>('desk:forget-site'),
  getDeskHistory: cloudCall<[query: DeskHistoryQuery], DeskHistoryPage>('desk:history'),
  getDeskFiles: cloudCall<[query: DeskHistoryQuery], DeskHistoryPage<DeskFile>>('desk:files'),
  readDeskFile: cloudCall<[fileId: string], DeskFileContent>('desk:read-file'),
  /** Answers with the saved path, or `null` when the user cancelled. */
  saveDeskFile: cloudCall<[fileId: string, fileName: string], string | null>('desk:save-file'),

  startDeskLive: cloudCall<[site: string, recipeId?: string | null, page?: boolean]>('desk:live-start'),
  /** `null` only dismisses the take-over. */
  endDeskLive: oneWay<[signedIn: boolean | null, trouble?: boolean]>('desk:live-end'),
  sendDeskLiveInput: oneWay<[input: DeskLiveInput]>('desk:live-input'),
  onDeskLiveFrame: subscription<DeskFrame>('desk:live-frame'),
  onDeskLiveState: subscription<DeskLiveState>('desk:live-state'),
  getDeskLiveState: call<[], DeskLiveState>('desk:live-state'),

  listMeetings: cloudCall<[range?: MeetingRange], Meeting[]>('meetings:list'),
  /** The value is `null` for a meeting that is gone. */
  getMeeting: cloudCall<[meetingId: string], MeetingDetail | null>('meetings:get'),
  getMeetingTranscript: cloudCall<[meetingId: string], TranscriptSegment[]>('meetings:get-transcript'),
  listTasks: cloudCall<[query: TaskQuery], Task[]>('tasks:list'),
  addTask: cloudCall<[title: string, dueDate: string | null], AddOutcome>('tasks:add'),
  enrollVoice: call<[wav: Uint8Array], VoiceEnrollmentResult>('meetings:enroll-voice'),

  getWhisperSession: call<[sessionId: string], WhisperSessionDetail | null>('whisper:get-session'),

  startAppDrag: oneWay<[]>('permissionGuide:start-drag'),
};

/**
 * The table carries no type annotation, so each row keeps its own argument and reply types;
 * annotating it as a record of `Operation` would reduce them all to `unknown`. For example,
 * `getPlace` stays a call that takes one string and replies with `BridgeCallResult<PlaceDetail>`.
 * From that the page's method becomes `(placeId: string) =>
 * Promise<BridgeCallResult<PlaceDetail>>`, while the main side's handler receives the sender and
 * one `unknown` value that it still has to parse. Rows made with `cloudCall` report a failure
 * inside the reply as `ok: false`, and without a second type argument their success value is
 * `null`.
 */
export type Operations = typeof operations;
/**
 * A row's name serves twice: it is the method that pages call and the key under which the main
 * side looks up its handler, so renaming a row changes both. The channel is read from the table on
 * both sides, so a new channel string needs no change in either. A row without a handler still
 * gives the page its method, since the page side builds from the table alone and never learns
 * which handlers were registered. `RequestName` and `PushName` split this union by kind, which
 * keeps a subscription out of the handlers and a call out of `pushToPage`.
 */
export type OperationName = keyof Operations;
