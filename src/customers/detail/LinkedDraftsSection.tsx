/*
 * Lists the customer's recent drafts with their time, total, number of lines and note, all taken
 * ready for display from the model; the rows only show and offer no action.
 */
import { formatCount } from '../../domain/format/numbers';
import { Band } from '../../ui/Band';
import { ListRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useText } from '../../ui/use-text';
import { draftCountForms } from '../balances/balance-texts';
import { translateDetailText } from './detail-texts';
import type { CustomerDetailViewModel } from './model/customer-detail-model';

/** The customer's open carts on this device. */
export function LinkedDraftsSection({ model }: { model: CustomerDetailViewModel }) {
  const { locale } = useLocale();
  const t = useText(translateDetailText);
  // The note counts draftsCount and not the rows, so the two numbers must not be taken for the
  // same thing.
  const { recentDrafts, draftsCount } = model;
  // Without drafts the whole band is left out, title included, unlike the open sales, which keep
  // their band and say that it is empty.
  if (recentDrafts.length === 0) return null;
  return (
    <Band
      divided
      title={t('customers.drafts.title')}
      caption={t('customers.drafts.detail')}
      note={formatCount(draftsCount, locale, draftCountForms)}
    >
      {recentDrafts.map((draft) => (
        <ListRow key={draft.id}>
          <RowLine end={<Money>{draft.totalLabel}</Money>}>{draft.updatedLabel}</RowLine>
          <RowLine quiet>{draft.lineCountLabel}</RowLine>
          {draft.note && <RowLine quiet>{draft.note}</RowLine>}
        </ListRow>
      ))}
    </Band>
  );
}
