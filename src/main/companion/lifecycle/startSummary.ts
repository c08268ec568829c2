import type { CompanionState } from '@common/companion/companionState';

/** The log line that answers the first questions about any run that went wrong. */
export function startSummary(state: CompanionState): string {
  const facts = {
    accessibility: state.hasAccessibilityPermission,
    screen: state.hasScreenRecordingPermission,
    mic: state.hasMicrophonePermission,
    screenContent: state.hasScreenContentPermission,
    onboarded: state.hasCompletedOnboarding,
    'signed in': state.account.isSignedIn,
    brain: state.brain.activeBrainId ?? 'none',
  };
  const listed = Object.entries(facts).map(([name, value]) => `${name}: ${value}`);
  return `🔑 Pavu start — ${listed.join(', ')}`;
}
