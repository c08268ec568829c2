import { cloudSpeechSampleRate } from '@common/voice/pcm';
import type { RunningPavu } from './runningPavu';

type ModelRequest =
  { type: 'load' } | { type: 'run'; requestId: number; input: Float32Array | string[] | { text: string } };

/** The real models start to load with the app, and offline they fail. The next use loads them afresh. */
export async function waitForModelsToFail(pavu: RunningPavu): Promise<void> {
  await pavu.waitForLog('On-device speech recognition did not load');
  if ((await pavu.state()).selectedSpeechProviderId === 'kokoro') await pavu.waitForLog('Voice error:');
}

/**
 * Takes the place of the on-device models, whose weights a journey cannot download: the recognizer hears `transcript`
 * in every clip, and the voice says a short silence.
 */
export async function replaceModels(pavu: RunningPavu, { transcript }: { transcript: string }) {
  await waitForModelsToFail(pavu);

  const page = await pavu.frame('audio');
  const record = await page.evaluateHandle(
    ({ transcript, sampleRate }) => {
      const asked = { texts: [] as string[], loudestClip: 0 };

      function answer(request: ModelRequest): object {
        if (request.type === 'load') return { type: 'loaded' };
        const { requestId, input } = request;
        if (Array.isArray(input)) return { type: 'failure', message: 'There is no embedding model' };
        if (input instanceof Float32Array) {
          asked.loudestClip = input.reduce((peak, sample) => Math.max(peak, sample), asked.loudestClip);
          return { type: 'result', requestId, output: transcript };
        }
        asked.texts.push(input.text);
        return { type: 'result', requestId, output: { samples: new Float32Array(sampleRate / 10), sampleRate } };
      }

      class ScriptedWorker {
        onmessage?: (event: { data: object }) => void;
        postMessage(request: ModelRequest): void {
          setTimeout(() => this.onmessage?.({ data: answer(request) }));
        }
        terminate(): void {}
      }
      Object.assign(globalThis, { Worker: ScriptedWorker });
      return asked;
    },
    { transcript, sampleRate: cloudSpeechSampleRate },
  );
  return {
    synthesized: async () => (await record.jsonValue()).texts,
    loudestClip: async () => (await record.jsonValue()).loudestClip,
  };
}
