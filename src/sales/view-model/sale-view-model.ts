import { saleTypeKeepsCustomer } from '../../accounting/drafts/draft-rules';
import { isCustomerDeleted } from '../../accounting/ledger/hidden-customers';
import { customerBalanceReader } from '../../customers/balances/customer-balances';
import { describeBalance } from '../../customers/balances/customer-picker-rows';
import { compareTexts } from '../../domain/format/collation';
import { formatDayKey } from '../../domain/format/dates';
import { type DayKey, toDayKey } from '../../domain/format/days';
import { sumSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import { formatMoneyAmount, getActiveMoneyConfig } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import type { Customer } from '../../domain/records/customers';
import { isCorrectionDraft, type SaleDraft } from '../../domain/records/sale-drafts';
import type { UiLocale } from '../../domain/text/translate';
import { itemUnitForms } from '../../domain/text/unit-forms';
import { summarizeCorrectionSource } from './correction-summary';
import { draftSaleTypeLabel } from './labels';
import type { SaleDraftPageData } from './sale-page-records';
import { buildSaleViewLines } from './sale-view-lines';
import type { DraftTab, SaleViewModel } from './view-model-types';

export interface SaleViewModelSources
  extends Pick<
    SaleDraftPageData,
    'draft' | 'activeDrafts' | 'correctionSourceData' | 'customerData' | 'catalogData'
  > {
  deferCostResolutionToServer: boolean;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
  today: DayKey;
}

/** What stands on the screen but for the rows of the pickers, which follow what is typed into them. */
export function buildSaleViewModel({
  draft,
  activeDrafts,
  correctionSourceData: source,
  customerData,
  today,
  ...context
}: SaleViewModelSources): SaleViewModel {
  const { locale, moneyConfig } = context;
  const customersById = new Map(customerData.customers.map((customer) => [customer.id, customer]));
  const view = {
    ...emptySaleViewModel(locale, moneyConfig, today),
    activeDrafts: activeDrafts
      .toSorted((left, right) => left.createdAt - right.createdAt || compareTexts(left.id, right.id))
      .map((open) => buildDraftTab(open, customersById.get(open.customerId ?? ''), locale, moneyConfig)),
  };
  if (draft === null) return view;
  const { saleType, dayKey, subtotal, total } = draft;
  const customer = saleTypeKeepsCustomer(saleType) && customersById.get(draft.customerId ?? '');
  const correction =
    source && source.sale.id === draft.correctionSourceSaleId ? summarizeCorrectionSource(source) : null;
  return {
    ...view,
    draft,
    correction,
    saleType,
    selectedCustomer: customer
      ? {
          ...describeBalance(customerBalanceReader(customerData)(customer.id), locale, moneyConfig),
          id: customer.id,
          name: customer.name,
          subtitle: customerContactLine(customer),
          photoId: customer.photoId ?? null,
          isHidden: isCustomerDeleted(customer),
        }
      : null,
    note: draft.note ?? '',
    dayKey,
    dayKeyLabel: formatDayKey(dayKey, locale),
    isDayKeyToday: dayKey === today,
    subtotal,
    subtotalLabel: formatMoneyAmount(subtotal, locale, moneyConfig),
    total,
    totalLabel: formatMoneyAmount(total, locale, moneyConfig),
    lines: buildSaleViewLines(draft, { ...context, correction }),
  };
}

export function emptySaleViewModel(
  locale: UiLocale = 'ru',
  moneyConfig: MoneyConfig = getActiveMoneyConfig(),
  dayKey: DayKey = toDayKey(Date.now()),
): SaleViewModel {
  const zeroLabel = formatMoneyAmount(0, locale, moneyConfig);
  return {
    draft: null,
    correction: null,
    activeDrafts: [],
    saleType: 'wholesale',
    selectedCustomer: null,
    note: '',
    dayKey,
    dayKeyLabel: formatDayKey(dayKey, locale),
    isDayKeyToday: true,
    subtotal: 0,
    subtotalLabel: zeroLabel,
    total: 0,
    totalLabel: zeroLabel,
    lines: [],
    customerPickerRows: [],
    variantPickerRows: [],
  };
}

function customerContactLine({ shopName, phone }: Customer): string {
  return [shopName, phone].filter(Boolean).join(' | ');
}

function buildDraftTab(
  draft: SaleDraft,
  customer: Customer | undefined,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): DraftTab {
  const { id, saleType, total, dayKey, updatedAt, lines } = draft;
  const customerName = (saleTypeKeepsCustomer(saleType) && customer?.name) || null;
  const typeLabel = draftSaleTypeLabel(saleType, locale);
  const totalLabel = formatMoneyAmount(total, locale, moneyConfig);
  const itemCount = sumSafeIntegers(
    lines.map(({ quantity }) => quantity),
    'Draft item quantity',
  );
  const facts = [formatCount(itemCount, locale, itemUnitForms), totalLabel];
  return {
    id,
    title: customerName ?? typeLabel,
    subtitle: (customerName === null ? facts : [typeLabel, ...facts]).join(' • '),
    customerName,
    total,
    totalLabel,
    itemCount,
    saleType,
    dayKey,
    updatedAt,
    isBlank:
      saleType === 'wholesale' &&
      lines.length === 0 &&
      draft.customerId === null &&
      draft.note === null &&
      !isCorrectionDraft(draft),
  };
}
