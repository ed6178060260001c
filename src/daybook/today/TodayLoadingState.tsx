/*
 * Holds the page's place while the day is loading: shimmering blocks inside the same Hero the
 * summary uses, then a placeholder list of three rows. The outer div is a polite status region for
 * the whole wait, and the list is passed announce={false} so as not to announce itself as well.
 */
import { Hero } from '../../ui/Hero';
import { ListLoadingState, LoadingHeading, LoadingShimmer } from '../../ui/loading';
import { useText } from '../../ui/use-text';
import { translateTodayText } from './today-texts';

export function TodayLoadingState() {
  const t = useText(translateTodayText);
  return (
    <div role="status" aria-live="polite">
      <Hero className="animate-fade-in-late">
        <LoadingHeading title={t('today.loading.heading')} detail={t('today.loading.detail')} />
        <LoadingShimmer className="mt-4 h-11 w-4/5 rounded-badge" />
        <LoadingShimmer className="mt-3 h-4 rounded-badge" />
        <div className="mt-4 grid grid-cols-2 gap-2">
          <LoadingShimmer className="h-20 rounded-field" />
          <LoadingShimmer className="h-20 rounded-field" />
        </div>
      </Hero>
      <ListLoadingState
        title={t('today.loading.operationsHeading')}
        detail={t('today.loading.operationsDetail')}
        rows={3}
        announce={false}
      />
    </div>
  );
}
