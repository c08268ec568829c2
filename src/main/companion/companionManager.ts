/*
 * Holds the whole companion as one object: its field initialisers build the parts from top to
 * bottom, and the constructor then connects them. Most parts are handed the manager itself and
 * reach one another through it, so the order of the fields matters wherever one is read during
 * construction. State lives in the store, and its changes leave through the manager's own events,
 * as do requests to open a window. After construction the shell calls start, and stop ends the
 * companion for good.
 */
import { EventEmitter } from 'node:events';
import type { CompanionState } from '@common/companion/companionState';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import type { UpdateStatus } from '@common/shell/updateStatus';
import { PavuAgent } from '@main/brain/pavuAgent';
import { DeskManager } from '@main/desk/deskManager';
import { MeetingsManager } from '@main/meetings/meetingsManager';
import { ReminderScheduler } from '@main/meetings/reminderScheduler';
import { DreamScheduler } from '@main/memory/dreaming/dreamScheduler';
import { MemoryHost } from '@main/memory/memoryHost';
import type { MemoryStore } from '@main/memory/memoryStore';
import { WatchingFlow } from '@main/memory/watching/watchingFlow';
import { PermissionGuide } from '@main/onboarding/permissions/permissionGuide';
import { PermissionGuideWindows } from '@main/onboarding/permissions/permissionGuideWindows';
import { TourManager } from '@main/onboarding/tour/tourManager';
import { OverlayWindowManager } from '@main/overlay/overlayWindowManager';
import { PlacesManager } from '@main/places/placesManager';
import { ActionGate } from '@main/screen/consent/actionGate';
import { ConsentWindowManager } from '@main/screen/consent/consentWindowManager';
import { LassoTracker } from '@main/screen/gestures/lassoTracker';
import { PortalGestureDetector } from '@main/screen/gestures/portalGestureDetector';
import { GlobalPushToTalkShortcutMonitor } from '@main/screen/input/globalPushToTalkShortcutMonitor';
import { getSetting } from '@main/shell/settingsStore';
import { AgentManager } from '@main/sparks/agentManager';
import { MorningBriefScheduler } from '@main/sparks/brief/morningBriefScheduler';
import { relayFor } from '@main/sparks/relay/relayFor';
import type { SparkRelay } from '@main/sparks/relay/sparkRelay';
import { SparkDeliveryScheduler } from '@main/sparks/voice/sparkDeliveryScheduler';
import { PavuToolkit } from '@main/toolkit/pavuToolkit';
import { ZerirDictationManager } from '@main/voice/listening/dictationManager';
import { MicrophoneCheck } from '@main/voice/listening/microphoneCheck';
import { OpenConversationListener } from '@main/voice/listening/openConversationListener';
import { SpeechOutput } from '@main/voice/speech/speechOutput';
import { WhisperManager } from '@main/whisper/whisperManager';
import { Announcer } from './announcements/announcer';
import { CompanionStateStore } from './companionStateStore';
import { wireDesk } from './desk/deskWiring';
import { EarlyTurn } from './hearing/earlyTurn';
import { HandsFree } from './hearing/handsFree';
import { HeardRouter } from './hearing/heardRouter';
import { OpenConversation } from './hearing/openConversation';
import { PushToTalk } from './hearing/pushToTalk';
import { initialCompanionState } from './initialCompanionState';
import { connectedAppsSource, wireConnectedApps } from './integrations/integrationsWiring';
import { PermissionWatch } from './lifecycle/permissionWatch';
import { SleepRecovery } from './lifecycle/sleepRecovery';
import { wireSpokenTurn } from './lifecycle/spokenTurnWiring';
import { startCompanion, stopCompanion } from './lifecycle/startAndStop';
import { UserAbsence } from './lifecycle/userAbsence';
import { meetingsHostOf, reminderHostOf, wireMeetings } from './meetings/meetingsWiring';
import { dreamHostOf, watchingHostOf, wireMemory } from './memory/memoryWiring';
import {
  type OnboardingVisibility,
  permissionGuideHostOf,
  wirePermissionGuide,
} from './onboarding/permissionGuideWiring';
import { TourDemos } from './onboarding/tourDemos';
import { TourNarration } from './onboarding/tourNarration';
import { tourHostOf, wireTour } from './onboarding/tourWiring';
import { Drawings } from './overlay/drawings';
import { OrbHome } from './overlay/orbHome';
import { OverlayPresence } from './overlay/overlayPresence';
import { SettingsBox } from './overlay/settingsBox';
import { wirePlaces } from './places/placesWiring';
import { TurnLatencyTracer } from './reports/turnLatencyTracer';
import { TurnReporter } from './reports/turnReporter';
import { Lasso } from './screen/lasso';
import { ScreenContext } from './screen/screenContext';
import { Account } from './settings/account';
import { BrainSettings } from './settings/brainSettings';
import { Preferences } from './settings/preferences';
import { Setup } from './settings/setup';
import { VoiceSettings } from './settings/voiceSettings';
import { MorningBrief } from './sparks/morningBrief';
import { takePhoneRequest } from './sparks/phoneRequest';
import { agentManagerHostOf, briefSchedulerHostOf, sparkDeliveryHostOf, wireSparks } from './sparks/sparksWiring';
import { Interruptions } from './speech/interruptions';
import { Speaker } from './speech/speaker';
import { VoiceActivity } from './speech/voiceActivity';
import { WindDown } from './speech/windDown';
import { toolkitHostOf } from './turn/toolkitHost';
import { TurnContext } from './turn/turnContext';
import { TurnMemory } from './turn/turnMemory';
import { TurnRunner } from './turn/turnRunner';
import { WhisperControls } from './whisper/whisperControls';
import { WhisperMemory } from './whisper/whisperMemory';
import { whisperHostOf, wireWhisper } from './whisper/whisperWiring';

/**
 * Each tuple lists the arguments that a listener gets; an empty one means the event itself is the
 * whole message.
 */
interface CompanionEvents {
  /**
   * Carries the full state, not just what changed.
   */
  stateChange: [CompanionState];
  /** The user has to sign in or add a key before Pavu can help. */
  showSettings: [];
  /**
   * The route names the view to show, such as the tasks view for a piece of news that was clicked.
   */
  openControlCenter: [ControlCenterRoute];
}

/** Builds the parts of the companion, wires them together and exposes them to the shell. The logic lies in the parts. */
export class CompanionManager extends EventEmitter<CompanionEvents> {
  /**
   * First, because later initialisers already use it: MemoryHost is given the store itself, not
   * the manager.
   */
  readonly store = new CompanionStateStore(initialCompanionState());

  // The companion's own parts. Their types are written out because they name each other.
  readonly account: Account = new Account(this);
  readonly brainSettings: BrainSettings = new BrainSettings(this);
  readonly preferences: Preferences = new Preferences(this);
  /**
   * Has to stay above the hands-free listeners further down, since makeHandsFreeListener reads
   * from it while the fields are still being set.
   */
  readonly voiceSettings: VoiceSettings = new VoiceSettings(this);
  readonly setup: Setup = new Setup(this);
  readonly permissions: PermissionWatch = new PermissionWatch(this);
  readonly sleepRecovery: SleepRecovery = new SleepRecovery(this);
  readonly absence: UserAbsence = new UserAbsence(this);

  readonly overlay: OverlayPresence = new OverlayPresence(this);
  readonly settingsBox: SettingsBox = new SettingsBox(this);
  readonly orbHome: OrbHome = new OrbHome(this);
  readonly drawings: Drawings = new Drawings(this);

  readonly pushToTalk: PushToTalk = new PushToTalk(this);
  readonly earlyTurn: EarlyTurn = new EarlyTurn(this);
  readonly heard: HeardRouter = new HeardRouter(this);
  readonly openConversation: OpenConversation = new OpenConversation(this);
  readonly handsFree: HandsFree = new HandsFree(this);

  readonly turns: TurnRunner = new TurnRunner(this);
  readonly turnContext: TurnContext = new TurnContext(this);
  readonly turnMemory: TurnMemory = new TurnMemory(this);
  readonly screenContext: ScreenContext = new ScreenContext(this);
  readonly lasso: Lasso = new Lasso(this);
  readonly latencyTracer = new TurnLatencyTracer();
  readonly turnReporter = new TurnReporter();

  readonly activity: VoiceActivity = new VoiceActivity(this);
  readonly speaker: Speaker = new Speaker(this);
  readonly interruptions: Interruptions = new Interruptions(this);
  readonly windDown: WindDown = new WindDown(this);
  /**
   * The manager is passed on unfinished here. Announcer, for example, needs
   * globalPushToTalkShortcutMonitor, which is still undefined at this moment; that works because
   * its constructor only keeps the reference and isQuiet reads the monitor later. A part that
   * reads a later field in its constructor would get undefined.
   */
  readonly announcer: Announcer = new Announcer(this);

  // What they drive: the ears, the voice, the windows, the hands and the brain.
  readonly globalPushToTalkShortcutMonitor = new GlobalPushToTalkShortcutMonitor();
  readonly portalGestureDetector = new PortalGestureDetector();
  readonly lassoTracker = new LassoTracker();
  /**
   * Must come before both hands-free listeners, which take their transcription provider and key
   * terms from it as they are built.
   */
  readonly zerirDictationManager = new ZerirDictationManager();
  readonly openConversationListener = this.makeHandsFreeListener();
  readonly microphoneCheck = new MicrophoneCheck();
  /**
   * The saved provider and voice are read once, at construction. A later change of the setting
   * does not arrive through these arguments.
   */
  readonly speechOutput = new SpeechOutput(getSetting('selectedSpeechProviderId'), getSetting('selectedVoiceId'));
  readonly overlayWindowManager = new OverlayWindowManager();
  readonly consentWindowManager = new ConsentWindowManager();
  /**
   * As with the voice, this is the setting's value at construction and not a live link to it.
   */
  readonly actionGate = new ActionGate(getSetting('shouldAskBeforeActing'));
  /**
   * The host is made while the memory, the sparks and the other fields below are still unset, so
   * it has to look them up when they are needed and not copy them now. The same goes for the other
   * hosts made from the manager in this list.
   */
  readonly toolkit: PavuToolkit = new PavuToolkit(toolkitHostOf(this));
  /**
   * Takes the finished toolkit, so it cannot move above it.
   */
  readonly agent: PavuAgent = new PavuAgent(this.toolkit, connectedAppsSource);

  readonly placesManager = new PlacesManager();
  readonly deskManager = new DeskManager();

  readonly meetingsManager: MeetingsManager = new MeetingsManager(meetingsHostOf(this));
  readonly reminderScheduler: ReminderScheduler = new ReminderScheduler(reminderHostOf(this));

  /**
   * Comes before dreaming and watching, which share this one host rather than each opening memory
   * for themselves.
   */
  readonly memory = new MemoryHost(this.store);
  readonly dreaming: DreamScheduler = new DreamScheduler(this.memory, dreamHostOf(this));
  /**
   * A listener apart from the one for open conversation, so watching has its own object to drive.
   * It has to exist before WatchingFlow, which receives it on the next line.
   */
  readonly narrationListener = this.makeHandsFreeListener();
  readonly watching: WatchingFlow = new WatchingFlow(this.memory, this.narrationListener, watchingHostOf(this));

  readonly agentManager: AgentManager = new AgentManager(agentManagerHostOf(this));
  readonly sparkDelivery: SparkDeliveryScheduler = new SparkDeliveryScheduler(sparkDeliveryHostOf(this));
  /**
   * The arrow delays the use of the manager until a text arrives from the relay. The agent
   * manager, in contrast, is handed over right away and must already be built.
   */
  readonly sparkRelay: SparkRelay = relayFor(this.agentManager, (text) => takePhoneRequest(this, text));
  readonly morningBrief: MorningBrief = new MorningBrief(this);
  readonly morningBriefScheduler: MorningBriefScheduler = new MorningBriefScheduler(briefSchedulerHostOf(this));

  readonly whisperManager: WhisperManager = new WhisperManager(whisperHostOf(this));
  readonly whisperControls: WhisperControls = new WhisperControls(this);
  readonly whisperMemory: WhisperMemory = new WhisperMemory(this);

  readonly permissionGuideWindows = new PermissionGuideWindows();
  /**
   * The shell can set onboardingVisibility only once the constructor has returned, so the host
   * made here has to read it at the time of use and cope with null.
   */
  readonly permissionGuide: PermissionGuide = new PermissionGuide(permissionGuideHostOf(this));
  readonly tourManager: TourManager = new TourManager(tourHostOf(this));
  readonly tourNarration: TourNarration = new TourNarration(this);
  readonly tourDemos: TourDemos = new TourDemos(this);
  /** Set by the shell, which owns that window. */
  onboardingVisibility: OnboardingVisibility | null = null;

  /**
   * Goes from false to true once and is never set back, so a stopped companion cannot be started
   * again; a new one has to be built.
   */
  private isStopped = false;

  constructor() {
    super();
    // By now every field initialiser has run, because they all follow directly on super(). The
    // wiring functions may therefore use any part, whatever its place in the list, which the
    // initialisers themselves may not.
    wireSpokenTurn(this);
    wireMemory(this);
    wireMeetings(this);
    wirePlaces(this);
    wireConnectedApps(this);
    wireDesk(this);
    wireSparks(this);
    wireWhisper(this);
    wirePermissionGuide(this);
    wireTour(this);

    // Passes each state on as it is, so the shell can listen to the manager alone. The listener is
    // added after the wiring, when the parts are already connected.
    this.store.on('stateChange', (state) => this.emit('stateChange', state));
  }

  /** Null while memory is paused. */
  get memoryStore(): MemoryStore | null {
    // Looked up afresh on each read. A caller that keeps the result would miss a pause or a
    // resumption of memory, so it should ask again and handle null each time.
    return this.memory.memoryStore;
  }

  getState(): CompanionState {
    return this.store.getState();
  }

  setUpdateStatus(updateStatus: UpdateStatus): void {
    // Goes through the store like the rest of the state, so getState shows it as well.
    this.store.updateState({ updateStatus });
  }

  showSettings(): void {
    this.emit('showSettings');
  }

  openControlCenter(route: ControlCenterRoute): void {
    // A click on a notification arrives here by way of the announcer, with the route of its
    // notice. If nobody listens for the event, nothing happens.
    this.emit('openControlCenter', route);
  }

  async start(): Promise<void> {
    // A request to quit may come before the start; then nothing is started at all.
    if (!this.isStopped) await startCompanion(this);
  }

  /** Called for every request to quit, so more than once, and possibly before `start`. */
  stop(): void {
    if (this.isStopped) return;
    // Set before the parts are stopped, so a further request that arrives during the shutdown
    // returns at once instead of stopping them twice.
    this.isStopped = true;
    // Runs even if start was never called, so it has to cope with parts that were only built.
    stopCompanion(this);
  }

  /**
   * Called from field initialisers, which works because methods exist before any field is set.
   * Each call gives a separate listener, but both draw on the same dictation manager.
   */
  private makeHandsFreeListener(): OpenConversationListener {
    // Read once for each listener, which keeps the provider it was built with. The key terms
    // function is taken off its object, as is the microphone function below, so both have to work
    // without being called as methods.
    const { transcriptionProvider, buildTranscriptionKeyterms } = this.zerirDictationManager;
    return new OpenConversationListener(
      transcriptionProvider,
      this.voiceSettings.getPreferredMicrophoneLabel,
      buildTranscriptionKeyterms,
    );
  }
}
