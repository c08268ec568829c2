/*
 * Builds a fresh settings object on each call, with a default for each variable that is absent.
 * Live push-to-talk is off only for exactly "0", so a value of "false" leaves it on.
 */
import { environmentVariable } from '@main/shell/environment';

/** What the environment says about speech recognition. */
export function recognitionSettings() {
  return {
    preferredTranscriptionProvider: (environmentVariable('PAVU_TRANSCRIPTION_PROVIDER') ?? 'local').toLowerCase(),
    localSpeechRecognitionModelId: environmentVariable('PAVU_LOCAL_STT_MODEL') ?? 'onnx-community/moonshine-base-ONNX',
    openAIApiKey: environmentVariable('OPENAI_API_KEY') ?? '',
    openAITranscriptionModel: environmentVariable('OPENAI_TRANSCRIPTION_MODEL') ?? 'gpt-4o-transcribe',
    isLivePushToTalkEnabled: environmentVariable('PAVU_LIVE_PTT') !== '0',
  };
}
