import type { UiLocale } from '../domain/text/translate';
import { translatorOf } from '../domain/text/translate';
import type { RuntimeMessage, RuntimeMessageCode } from './speech-engine';
import { salesVoiceMessagesRu } from './voice-texts.ru';
import { salesVoiceMessagesUzLatn } from './voice-texts.uz';

export type SalesVoiceTextKey = keyof typeof salesVoiceMessagesRu;

const salesVoiceDictionaries = { ru: salesVoiceMessagesRu, 'uz-Latn': salesVoiceMessagesUzLatn };

export const translateSalesVoiceText = translatorOf<SalesVoiceTextKey>(salesVoiceDictionaries);

const runtimeMessageKeys: Record<RuntimeMessageCode, SalesVoiceTextKey> = {
  'warming-model': 'salesVoice.runtime.warmingModel',
  'android-checking-russian': 'salesVoice.runtime.checkingRussian',
  'android-starting-russian': 'salesVoice.runtime.startingAndroidRussian',
  'android-model-download': 'salesVoice.runtime.androidModelDownload',
  'microphone-permission-denied': 'salesVoice.error.microphonePermission',
  'microphone-not-found': 'salesVoice.error.microphoneNotFound',
  'browser-microphone-unsupported': 'salesVoice.error.browserUnsupported',
  'recording-unsupported': 'salesVoice.error.recordingUnsupported',
  'audio-unavailable': 'salesVoice.error.audioUnavailable',
  'microphone-start-failed': 'salesVoice.error.microphoneStart',
  'audio-processing-failed': 'salesVoice.error.audioProcessing',
  'local-recognition-failed': 'salesVoice.error.whisper',
  'android-audio-failed': 'salesVoice.error.nativeAudio',
  'android-network-failed': 'salesVoice.error.nativeNetwork',
  'android-service-failed': 'salesVoice.error.nativeServer',
  'android-rate-limited': 'salesVoice.error.nativeRateLimited',
  'android-recognizer-unavailable': 'salesVoice.error.nativeRecognizerUnavailable',
  'russian-language-not-supported': 'salesVoice.error.nativeRussianNotSupported',
  'russian-language-unavailable': 'salesVoice.error.nativeRussianUnavailable',
  'android-support-check-failed': 'salesVoice.error.nativeCannotCheck',
  'android-download-monitor-failed': 'salesVoice.error.nativeCannotMonitorDownload',
  'android-recognition-failed': 'salesVoice.error.nativeGeneric',
};

export function runtimeMessageText(locale: UiLocale, message: RuntimeMessage): string {
  return message.code === 'preparing-model'
    ? translateSalesVoiceText(locale, 'salesVoice.runtime.preparingModel', { model: message.model })
    : translateSalesVoiceText(locale, runtimeMessageKeys[message.code]);
}
