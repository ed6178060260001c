import { keepDigitGroupsTogether } from '../../domain/format/money';
import { formatNumber } from '../../domain/format/numbers';
import { ChevronRightIcon, WarningIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { translateAppShellText } from './app-shell-texts';
import { firstItemSummary, mutationOccurredAt, relativeTimeLabel } from './mutation-card';
import { rejectionBannerTitle } from './sync-status';
import type { UnresolvedMutationView } from './unresolved-mutations';

interface SyncProblemBannerProps {
  /** The refused ones, newest first. */
  mutations: readonly UnresolvedMutationView[];
  onOpen: () => void;
}

/** Stands over every screen until each refused command is settled. */
export function SyncProblemBanner({ mutations, onOpen }: SyncProblemBannerProps) {
  const { locale } = useLocale();
  const [newest] = mutations;
  if (!newest) return null;
  const details = [firstItemSummary(newest, locale), relativeTimeLabel(mutationOccurredAt(newest), locale)];
  if (mutations.length > 1) {
    const count = formatNumber(mutations.length - 1, locale);
    details.push(translateAppShellText(locale, 'appShell.sync.banner.more', { count }));
  }
  return (
    <button
      type="button"
      onClick={onOpen}
      className="focus-inside flex min-h-14 w-full items-center gap-3 bg-warning-tint py-2 pr-3 pl-4 text-left text-warning transition-colors active:bg-sunken"
    >
      <WarningIcon className="size-5 shrink-0" />
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{rejectionBannerTitle(mutations, locale)}</span>
        <span className="block text-small">{keepDigitGroupsTogether(details.join(' · '))}</span>
      </span>
      <ChevronRightIcon className="size-4.5 shrink-0" />
    </button>
  );
}
