// A speech model of the real one's shape, a few kilobytes in place of 77 MiB. Whatever it hears, it understands the same.
import { createRequire } from 'node:module';

const words = [' 2512', ' пять', ' штук'];
/** What the model writes down, whatever is said. */
export const heardPhrase = words.join('').trim();

const specialTokens = [
  '<|endoftext|>',
  '<|startoftranscript|>',
  '<|en|>',
  '<|ru|>',
  '<|translate|>',
  '<|transcribe|>',
  '<|startoflm|>',
  '<|startofprev|>',
  '<|nospeech|>',
  '<|notimestamps|>',
];
const timestampCount = 2;
const hiddenSize = 4;
const cacheKinds = ['decoder.key', 'decoder.value', 'encoder.key', 'encoder.value'];

/** The files by their path in the model's folder. */
export function buildTinySpeechModel(): Map<string, Buffer> {
  const vocabulary = [...words.map(toTokenLetters), ...specialTokens];
  const idOf = (token: string) => vocabulary.indexOf(token);
  const end = idOf('<|endoftext|>');
  const ends = { eos_token_id: end, pad_token_id: end, bos_token_id: end };
  const size = vocabulary.length + timestampCount;
  const json = (value: object) => Buffer.from(JSON.stringify(value));
  return new Map([
    ['onnx/encoder_model_quantized.onnx', encoderModel()],
    ['onnx/decoder_model_merged_quantized.onnx', decoderModel(nextTokenTable(size, idOf), size)],
    [
      'config.json',
      json({
        model_type: 'whisper',
        architectures: ['WhisperForConditionalGeneration'],
        is_encoder_decoder: true,
        d_model: hiddenSize,
        vocab_size: size,
        num_mel_bins: 80,
        encoder_layers: 1,
        decoder_layers: 1,
        encoder_attention_heads: 1,
        decoder_attention_heads: 1,
        max_source_positions: 1500,
        max_target_positions: 448,
        decoder_start_token_id: idOf('<|startoftranscript|>'),
        ...ends,
      }),
    ],
    [
      'generation_config.json',
      json({
        decoder_start_token_id: idOf('<|startoftranscript|>'),
        ...ends,
        is_multilingual: true,
        lang_to_id: { '<|en|>': idOf('<|en|>'), '<|ru|>': idOf('<|ru|>') },
        task_to_id: { transcribe: idOf('<|transcribe|>'), translate: idOf('<|translate|>') },
        no_timestamps_token_id: idOf('<|notimestamps|>'),
        max_length: 448,
        max_initial_timestamp_index: 1,
        return_timestamps: false,
        forced_decoder_ids: null,
        suppress_tokens: [],
        begin_suppress_tokens: [],
      }),
    ],
    [
      'preprocessor_config.json',
      json({
        feature_extractor_type: 'WhisperFeatureExtractor',
        processor_class: 'WhisperProcessor',
        chunk_length: 30,
        feature_size: 80,
        hop_length: 160,
        n_fft: 400,
        n_samples: 480_000,
        nb_max_frames: 3000,
        padding_value: 0,
        sampling_rate: 16_000,
      }),
    ],
    [
      'tokenizer_config.json',
      json({
        tokenizer_class: 'WhisperTokenizer',
        bos_token: '<|endoftext|>',
        eos_token: '<|endoftext|>',
        unk_token: '<|endoftext|>',
        pad_token: '<|endoftext|>',
        add_prefix_space: false,
        clean_up_tokenization_spaces: false,
        model_max_length: 1024,
      }),
    ],
    [
      'tokenizer.json',
      json({
        version: '1.0',
        truncation: null,
        padding: null,
        normalizer: null,
        pre_tokenizer: { type: 'ByteLevel', add_prefix_space: false, trim_offsets: true, use_regex: true },
        post_processor: null,
        decoder: { type: 'ByteLevel', add_prefix_space: true, trim_offsets: true, use_regex: true },
        added_tokens: specialTokens.map((content) => ({
          id: idOf(content),
          content,
          single_word: false,
          lstrip: false,
          rstrip: false,
          normalized: false,
          special: true,
        })),
        model: {
          type: 'BPE',
          dropout: null,
          unk_token: null,
          continuing_subword_prefix: '',
          end_of_word_suffix: '',
          fuse_unk: false,
          byte_fallback: false,
          vocab: Object.fromEntries(vocabulary.map((token, id) => [token, id])),
          merges: [],
        },
      }),
    ],
  ]);
}

/** The tokenizer writes every byte as one visible letter. */
function toTokenLetters(text: string): string {
  const visible = [
    [33, 126],
    [161, 172],
    [174, 255],
  ].flatMap(([first = 0, last = 0]) => Array.from({ length: last - first + 1 }, (_, step) => first + step));
  const others = Array.from({ length: 256 }, (_, byte) => byte).filter((byte) => !visible.includes(byte));
  return [...Buffer.from(text)]
    .map((byte) => String.fromCharCode(visible.includes(byte) ? byte : 256 + others.indexOf(byte)))
    .join('');
}

/** Each token is followed by the next word of the phrase, and the last one by the end. */
function nextTokenTable(size: number, idOf: (token: string) => number): Float32Array {
  const next = new Array<number>(size).fill(idOf('<|endoftext|>'));
  next[idOf('<|notimestamps|>')] = 0;
  for (let word = 1; word < words.length; word += 1) next[word - 1] = word;
  const table = new Float32Array(size * size);
  for (const [from, to] of next.entries()) table[from * size + to] = 10;
  return table;
}

const { onnx } = createRequire(import.meta.url)('onnx-proto');
const types = onnx.TensorProto.DataType;

function encodeModel(graph: object): Buffer {
  const model = { irVersion: 8, opsetImport: [{ domain: '', version: 14 }], graph };
  return Buffer.from(onnx.ModelProto.encode(onnx.ModelProto.fromObject(model)).finish());
}

function port(name: string, elemType: number, ...sizes: (number | string)[]) {
  const dim = sizes.map((size) => (typeof size === 'number' ? { dimValue: size } : { dimParam: size }));
  return { name, type: { tensorType: { elemType, shape: { dim } } } };
}

const constant = (name: string, dims: readonly number[], values: Float32Array) => ({
  name,
  dataType: types.FLOAT,
  dims,
  rawData: new Uint8Array(values.buffer),
});

function encoderModel(): Buffer {
  return encodeModel({
    name: 'encoder',
    input: [port('input_features', types.FLOAT, 'batch', 80, 3000)],
    output: [port('last_hidden_state', types.FLOAT, 1, 2, hiddenSize)],
    initializer: [constant('still', [1, 2, hiddenSize], new Float32Array(2 * hiddenSize))],
    node: [{ opType: 'Identity', input: ['still'], output: ['last_hidden_state'] }],
  });
}

function decoderModel(table: Float32Array, size: number): Buffer {
  const past = (kind: string) => `past_key_values.0.${kind}`;
  const present = (kind: string) => `present.0.${kind}`;
  return encodeModel({
    name: 'decoder',
    input: [
      port('input_ids', types.INT64, 'batch', 'length'),
      port('encoder_hidden_states', types.FLOAT, 'batch', 'frames', hiddenSize),
      ...cacheKinds.map((kind) => port(past(kind), types.FLOAT, 'batch', 1, `past_${kind}`, hiddenSize)),
      port('use_cache_branch', types.BOOL, 1),
    ],
    output: [
      port('logits', types.FLOAT, 'batch', 'length', size),
      ...cacheKinds.map((kind) => port(present(kind), types.FLOAT, 'batch', 1, `now_${kind}`, hiddenSize)),
    ],
    initializer: [constant('table', [size, size], table)],
    node: [
      { opType: 'Gather', input: ['table', 'input_ids'], output: ['logits'] },
      ...cacheKinds.map((kind) => ({ opType: 'Identity', input: [past(kind)], output: [present(kind)] })),
    ],
  });
}
