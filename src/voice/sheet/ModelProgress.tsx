import { formatNumber } from '../../domain/format/numbers';
import { useLocale } from '../../ui/LocaleProvider';
import { LoadingShimmer } from '../../ui/loading';
import { ShareBar } from '../../ui/ShareBar';
import { useText } from '../../ui/use-text';
import type { ModelProgressItem, SpeechEngineState } from '../speech-engine';
import { runtimeMessageText, translateSalesVoiceText } from '../voice-texts';

/** What the engine prepares, and how far each file of its model has come. */
export function ModelProgress({ speech }: { speech: SpeechEngineState }) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const { loadingMessage, progressItems } = speech;
  return (
    <section className="grid animate-fade-in-late gap-2 pb-3 text-small text-ink-muted">
      <p role="status">
        {loadingMessage ? runtimeMessageText(locale, loadingMessage) : t('salesVoice.model.loading')}
      </p>
      {progressItems.map((item) => (
        <FileProgress key={item.file} item={item} />
      ))}
    </section>
  );
}

function FileProgress({ item: { file, progress } }: { item: ModelProgressItem }) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const percent = progress === null ? null : Math.round(Math.min(100, Math.max(0, progress)));
  return (
    <div>
      <div className="flex items-baseline justify-between gap-3">
        <span className="min-w-0 break-all">{file}</span>
        <span>
          {percent === null
            ? t('salesVoice.model.progressIndeterminate')
            : `${formatNumber(percent, locale)}%`}
        </span>
      </div>
      <div
        role="progressbar"
        aria-label={t('salesVoice.model.progressAria', { file })}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent ?? undefined}
      >
        {percent === null ? (
          <LoadingShimmer className="h-1.5 rounded-full" />
        ) : (
          <ShareBar parts={[{ color: 'action', share: percent / 100 }]} />
        )}
      </div>
    </div>
  );
}
