import type { CompanionAction } from '@common/actions/companionAction';
import type { OverlayCompanionAction } from '@common/actions/overlayAction';
import type { Handlers } from '@common/handlers';
import { apiKeyProviders } from '@common/shell/apiKeys';
import type { PageCalls } from '@main/shell/pageCalls';
import { z } from 'zod';
import type { CompanionManager } from './companionManager';

const apiKeyArguments = z.tuple([z.enum(apiKeyProviders), z.string()]);

export function companionActions(companion: CompanionManager): Handlers<CompanionAction> {
  const { brainSettings, voiceSettings, preferences } = companion;
  return {
    closeSettingsBox: () => companion.settingsBox.closeSettingsBox(),
    setPreferredBrain: ({ brainId }) => brainSettings.setPreferredBrain(brainId),
    clearApiKey: ({ provider }) => brainSettings.clearApiKey(provider),
    setBrainModelOverride: ({ provider, model }) => brainSettings.setBrainModelOverride(provider, model),
    setSpeechProvider: ({ providerId }) => voiceSettings.setSpeechProvider(providerId),
    setVoice: ({ voiceId }) => voiceSettings.setVoice(voiceId),
    previewVoice: ({ voiceId }) => voiceSettings.previewVoice(voiceId),
    setMicrophone: ({ microphoneLabel }) => voiceSettings.setMicrophone(microphoneLabel),
    setShapeshiftEnabled: ({ enabled }) => preferences.setShapeshiftEnabled(enabled),
    setOrbEnabled: ({ enabled }) => preferences.setOrbEnabled(enabled),
    setStealthModeEnabled: ({ enabled }) => preferences.setStealthModeEnabled(enabled),
    setCaptionsEnabled: ({ enabled }) => preferences.setCaptionsEnabled(enabled),
    setPortalGestureEnabled: ({ enabled }) => preferences.setPortalGestureEnabled(enabled),
    setAskBeforeActing: ({ enabled }) => preferences.setAskBeforeActing(enabled),
    resetOrbPosition: () => companion.orbHome.resetOrbPosition(),
    respondToActionConsent: ({ requestId, isAllowed, scope }) =>
      companion.actionGate.respondToConsent(requestId, isAllowed, scope),
  };
}

export function companionOverlayActions(companion: CompanionManager): Handlers<OverlayCompanionAction> {
  const { settingsBox, drawings } = companion;
  return {
    welcomeAnimationFinished: () => companion.setup.handleWelcomeAnimationFinished(),
    toggleSettingsBox: () => settingsBox.toggleSettingsBox(),
    closeSettingsBox: () => settingsBox.closeSettingsBox(),
    settingsBoxSettled: () => settingsBox.handleSettingsBoxSettled(),
    openAgent: ({ agentId }) => settingsBox.openAgentInControlCenter(agentId),
    orbDropped: ({ globalX, globalY }) => companion.orbHome.handleOrbDropped({ x: globalX, y: globalY }),
    drawingClosed: ({ id }) => drawings.handleDrawingClosed(id),
    drawingMoved: ({ id, dx, dy, isTurned }) => drawings.handleDrawingMoved(id, dx, dy, isTurned),
    askFollowUp: ({ text }) => companion.heard.handleFollowUp(text),
  };
}

export function companionCalls({ brainSettings }: CompanionManager): PageCalls<'saveApiKey'> {
  return {
    saveApiKey(_sender, provider, key) {
      const checked = apiKeyArguments.safeParse([provider, key]).data;
      return checked ? brainSettings.saveApiKey(...checked) : { isSaved: false, message: 'Invalid key.' };
    },
  };
}
