import { useSyncExternalStore } from 'react';
import { recordCountForms } from '../../accounting/report/report-unit-forms';
import { formatCount } from '../../domain/format/numbers';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Hero } from '../../ui/Hero';
import { useLocale } from '../../ui/LocaleProvider';
import { LoadingHeading, LoadingShimmer } from '../../ui/loading';
import { ShareBar } from '../../ui/ShareBar';
import { StatTiles } from '../../ui/StatTile';
import { useText } from '../../ui/use-text';
import type { LoadProgressStore } from './loading/load-progress';
import { translateReportsText } from './texts/reports-texts';

const reportLoadingTileCount = 6;

export interface ReportLoadingStateProps {
  rangeLabel: string;
  progress: LoadProgressStore;
}

/** Stands in place of every figure, so that none of another period is taken for the new one. */
export function ReportLoadingState({ rangeLabel, progress }: ReportLoadingStateProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const read = useSyncExternalStore(progress.subscribe, progress.getSnapshot);
  return (
    <div className="animate-fade-in-late">
      <Hero>
        <div role="status">
          <LoadingHeading title={t('mobileReports.state.loadingRange', { range: rangeLabel })} />
        </div>
        <ShareBar
          className="my-2"
          parts={[{ color: 'action', share: read ? read.completedQueries / read.totalQueries : 0 }]}
        />
        <p aria-hidden="true" className="text-small text-ink-muted">
          {read
            ? t('mobileReports.state.loadingRecords', {
                count: formatCount(read.recordsRead, locale, recordCountForms),
              })
            : t('mobileReports.state.loadingDetail')}
        </p>
        <LoadingShimmer className="mt-4 h-11 w-4/5 rounded-badge" />
      </Hero>
      <Band>
        <StatTiles>
          {Array.from({ length: reportLoadingTileCount }, (_, tile) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the tiles are all alike
            <div key={tile} className="space-y-2 px-4 py-3">
              <LoadingShimmer className="h-3 w-1/2 rounded-badge" />
              <LoadingShimmer className="h-5 w-4/5 rounded-badge" />
              <LoadingShimmer className="h-3 w-2/3 rounded-badge" />
            </div>
          ))}
        </StatTiles>
      </Band>
    </div>
  );
}

export function ReportLoadErrorCard({ onRetry }: { onRetry: () => void }) {
  const t = useText(translateReportsText);
  return (
    <Band padded>
      <Alert
        action={
          <Button look="secondary" compact onClick={onRetry}>
            {t('mobileReports.state.retry')}
          </Button>
        }
      >
        <p className="font-semibold">{t('mobileReports.state.errorTitle')}</p>
        <p>{t('mobileReports.error.recalculate')}</p>
      </Alert>
    </Band>
  );
}
