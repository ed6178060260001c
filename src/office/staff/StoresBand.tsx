import { formatCount, formatNumber } from '../../domain/format/numbers';
import type { StaffStoreSummary } from '../../domain/records/staff';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { ColorDot } from '../../ui/ColorDot';
import { ButtonRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';

const sellerForms = { ru: ['продавец', 'продавца', 'продавцов'], 'uz-Latn': 'sotuvchi' } as const;

interface StoresBandProps {
  stores: readonly StaffStoreSummary[];
  onSelect: (store: StaffStoreSummary) => void;
}

export function StoresBand({ stores, onSelect }: StoresBandProps) {
  const t = useText(translateBusinessUsersText);
  const { locale } = useLocale();
  return (
    <Band
      divided
      title={t('mobileBusinessUsers.stores.title')}
      caption={t('mobileBusinessUsers.stores.description')}
      note={<Badge>{formatNumber(stores.length, locale)}</Badge>}
    >
      <ul aria-label={t('mobileBusinessUsers.stores.listAria')} className="divide-y divide-line">
        {stores.map((store) => (
          <li key={store.id}>
            <ButtonRow onClick={() => onSelect(store)}>
              <span className="flex items-baseline gap-2">
                <ColorDot color={store.color ?? 'var(--color-ink-faint)'} />
                <span className="min-w-0 flex-1">
                  <span className="block font-semibold wrap-anywhere">{store.name}</span>
                  <span className="block text-small text-ink-muted">
                    {t(
                      `mobileBusinessUsers.stores.status.${store.status === 'active' ? 'active' : 'disabled'}`,
                    )}{' '}
                    · {formatCount(store.activeSellerCount, locale, sellerForms)}
                  </span>
                </span>
              </span>
            </ButtonRow>
          </li>
        ))}
      </ul>
    </Band>
  );
}
