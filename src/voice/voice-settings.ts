// The fixed settings of spoken input: what is listened for, how long, and how sure a match has to be.

export const voiceInputConfig = {
  recognition: {
    primaryLocale: 'ru-RU',
    fallbackLocales: ['en-US'],
    whisperLanguage: 'ru',
    android: {
      preferOffline: true,
      continuous: true,
      maxResults: 5,
      restartDelayMs: 180,
      autoTriggerModelDownload: true,
    },
  },
  parser: { maxQuantity: 200, maxCandidates: 5 },
  commandPhrases: {
    code: ['код', 'артикул', 'модель', 'номер'],
    quantity: ['количество', 'кол-во', 'qty'],
    units: ['шт', 'шт.', 'штук', 'штуки', 'штука', 'штуку', 'штучек'],
    filler: ['добавь', 'добавить', 'добавляем', 'товар', 'товара', 'товаров', 'позиция', 'позицию'],
  },
} as const;

export const speechModelId = 'onnx-community/whisper-base_timestamped';

/** What does the recognising. */
export interface SpeechRuntimeConfig {
  device: 'native' | 'wasm' | 'webgpu';
  modelId: string;
  approximateDownloadMiB: number | null;
}

export const nativeSpeechRuntime: SpeechRuntimeConfig = {
  device: 'native',
  modelId: 'android.speech.SpeechRecognizer',
  approximateDownloadMiB: null,
};

export const wasmSpeechEngine: SpeechRuntimeConfig = {
  device: 'wasm',
  modelId: speechModelId,
  approximateDownloadMiB: 77,
};

/** Faster, where the device has a graphics processor for it. */
export const webgpuSpeechEngine: SpeechRuntimeConfig = {
  device: 'webgpu',
  modelId: speechModelId,
  approximateDownloadMiB: 196,
};

export const voiceLevelPollMs = 100;
/** How much of the level before goes into the next one. */
export const voiceLevelSmoothing = 0.82;
export const voiceSpeechLevelThreshold = 0.035;
export const voiceSilenceMs = 1200;
export const voiceProcessingDebounceMs = 250;
export const voiceRecorderTimesliceMs = 250;
export const voiceResultDisplayMs = 900;

/** Added without asking: so sure, and so far ahead of the next best. */
export const voiceAutoAddThreshold = 0.74;
export const voiceAutoAddLead = 0.12;
/** Below it nothing was found. */
export const voiceSelectionThreshold = 0.52;
export const maxVoiceCandidates = voiceInputConfig.parser.maxCandidates;
