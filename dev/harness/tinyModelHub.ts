/*
 * Builds a tiny voice and a tiny recognizer in memory on import, then hands out their files by
 * catching the app's requests to Hugging Face. The file table holds plain objects, which are sent
 * as JSON, and buffers, which are sent as they are. The token numbers run through the tokenizer,
 * the generation settings and the decoder's constant output, so they have to change together.
 */
import { onnxFile } from './onnxFile';
import { waitForModelsToFail } from './replaceModels';
import type { RunningPavu } from './runningPavu';

/** Every sample that the tiny voice says. */
export const tinyVoiceSample = 0.25;

/**
 * The numbers must count up from 0 in the order of the keys, because the decoder's scores are made
 * by position: [0, 0, 0, 1] favours token 3, "hello".
 */
const vocab = { unknown: 0, start: 1, end: 2, hello: 3 };
const specialTokens = { decoder_start_token_id: vocab.start, eos_token_id: vocab.end };

const tokenizerFiles = {
  'tokenizer.json': {
    added_tokens: [{ id: vocab.start, content: 'start', special: true }],
    normalizer: null,
    pre_tokenizer: { type: 'Whitespace' },
    post_processor: null,
    decoder: { type: 'WordPiece', prefix: '##' },
    model: { type: 'WordPiece', unk_token: 'unknown', continuing_subword_prefix: '##', vocab },
  },
  'tokenizer_config.json': { model_max_length: 512 },
};

const filesByModel: Record<string, Record<string, object>> = {
  'Kokoro-82M-v1.0-ONNX': {
    ...tokenizerFiles,
    'config.json': { model_type: 'style_text_to_speech_2' },
    'voices/af_heart.bin': Buffer.from(new Float32Array(510 * 256).fill(tinyVoiceSample).buffer),
    'onnx/model_quantized.onnx': onnxFile({
      inputs: { input_ids: 'int64', style: 'float', speed: 'float' },
      output: 'waveform',
      from: 'style',
    }),
  },
  'moonshine-base-ONNX': {
    ...tokenizerFiles,
    'config.json': { model_type: 'moonshine', is_encoder_decoder: true, ...specialTokens },
    'generation_config.json': specialTokens,
    'preprocessor_config.json': {
      feature_extractor_type: 'MoonshineFeatureExtractor',
      processor_class: 'MoonshineProcessor',
      sampling_rate: 16_000,
    },
    'onnx/encoder_model_quantized.onnx': onnxFile({
      inputs: { input_values: 'float' },
      output: 'last_hidden_state',
      from: 'input_values',
    }),
    'onnx/decoder_model_merged_quantized.onnx': onnxFile({
      inputs: { input_ids: 'int64', encoder_hidden_states: 'float' },
      output: 'logits',
      from: Object.keys(vocab).map((token) => Number(token === 'hello')),
    }),
  },
};

/**
 * Answers for the model hub with made-up models of a few bytes, which the real runtime loads and runs: the recognizer
 * hears "hello" for as long as it may write, and the voice gives its voice file back as sound.
 */
export async function serveTinyModels(pavu: RunningPavu): Promise<void> {
  // The route comes after the failure, so that the first load cannot pick up the tiny files
  // halfway.
  await waitForModelsToFail(pavu);
  await pavu
    .display()
    .context()
    .route('https://huggingface.co/**', (route) => {
      // An address that ends in `/moonshine-base-ONNX/resolve/main/config.json` gives that model
      // and `config.json`. Without a match both stay empty, no file is found, and the answer is
      // 404.
      const [, model = '', path = ''] = /([^/]+)\/resolve\/main\/(.+)$/.exec(route.request().url()) ?? [];
      const file = filesByModel[model]?.[path];
      const body = Buffer.isBuffer(file) ? file : JSON.stringify(file ?? {});
      // The page has another origin than the hub, so the browser would withhold the reply without
      // this header.
      return route.fulfill({ status: file ? 200 : 404, headers: { 'access-control-allow-origin': '*' }, body });
    });
}
