// The sales that make up the debt, the oldest first: the next payment goes there.
import { useState } from 'react';
import { loadSaleVoidPreview } from '../../accounting/voids/void-inputs';
import { formatCount } from '../../domain/format/numbers';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { ButtonRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { debtSaleCountForms } from '../balances/balance-texts';
import { translateDetailText } from './detail-texts';
import type { CustomerDetailViewModel, OpenSaleRow } from './model/customer-detail-model';

/**
 * The row does not decide or carry out anything itself. The caller supplies the rule for who may
 * take a sale back, and both actions receive only the sale id, from which the caller finds the
 * record and opens the sheet.
 */
interface OpenSaleActions {
  mayTakeBack: (sale: OpenSaleRow) => boolean;
  onVoid: (saleId: string) => void;
  onCorrect: (saleId: string) => void;
}

/**
 * Only an estimate for the virtual list: wrapped labels, a note or the opened buttons make a row
 * taller. It should be adjusted when the usual layout of a closed row changes.
 */
const rowHeight = 79;

export function OpenSalesSection({
  model,
  ...actions
}: OpenSaleActions & { model: CustomerDetailViewModel }) {
  const { locale } = useLocale();
  const t = useText(translateDetailText);
  // One id for the whole list, so opening a row closes the one opened before. If the opened sale
  // leaves the list, for instance once it is paid, the id matches no row and nothing has to be
  // reset.
  const [openedId, setOpenedId] = useState<string | null>(null);
  // The model gives the bare sales and a function that turns one into display labels. It is called
  // inside the row callback, so the texts are made for the rows being drawn and not for the whole
  // list in advance.
  const { openFinalizedSales: sales, describeOpenSale } = model;
  return (
    <Band
      divided
      title={t('customers.openSales.title')}
      note={sales.length > 0 && formatCount(sales.length, locale, debtSaleCountForms)}
    >
      {sales.length === 0 && <p className="px-4 py-4 text-ink-muted">{t('customers.openSales.empty')}</p>}
      <VirtualRows items={sales} keyOf={({ saleId }) => saleId} estimateHeight={() => rowHeight} resetKey="">
        {(sale) => (
          <OpenSale
            sale={describeOpenSale(sale)}
            isOpen={sale.saleId === openedId}
            onToggle={() => setOpenedId(sale.saleId === openedId ? null : sale.saleId)}
            {...actions}
          />
        )}
      </VirtualRows>
    </Band>
  );
}

interface OpenSaleProps extends OpenSaleActions {
  sale: OpenSaleRow;
  isOpen: boolean;
  onToggle: () => void;
}

/**
 * Holds no open state of its own; the list tells it whether it is open. The buttons are mounted
 * only when the row is open and the sale may be taken back, so closed rows do not run the query
 * for the void preview.
 */
function OpenSale({ sale, isOpen, onToggle, ...actions }: OpenSaleProps) {
  const t = useText(translateDetailText);
  // The note is cut to one line in a closed row and shown in full in an open one. Opening is
  // therefore useful even to someone who gets no buttons.
  const { finalizedLabel, outstandingLabel, note } = sale;
  return (
    <div className="border-b border-line">
      <ButtonRow
        chevron="none"
        aria-expanded={isOpen}
        aria-label={t('customers.openSales.toggle', {
          action: t(isOpen ? 'customers.openSales.hideActions' : 'customers.openSales.showActions'),
          date: finalizedLabel,
          amount: outstandingLabel,
        })}
        onClick={onToggle}
      >
        <RowLine end={<Badge tone="debt">{outstandingLabel}</Badge>}>{finalizedLabel}</RowLine>
        <RowLine quiet>
          <span className="flex flex-wrap items-center gap-x-3">
            {sale.kindLabel && <Badge>{sale.kindLabel}</Badge>}
            {sale.isPendingSync && <Badge tone="info">{t('customers.openSales.pending')}</Badge>}
            <span className={sale.isOtherStore ? 'text-warning' : ''}>
              {sale.isOtherStore
                ? `${sale.storeLabel} · ${t('customers.openSales.otherStore')}`
                : sale.storeLabel}
            </span>
          </span>
        </RowLine>
        <RowLine quiet>
          <span className="flex flex-wrap gap-x-3">
            <span>{t('customers.openSales.total', { amount: sale.totalLabel })}</span>
            <span>{t('customers.openSales.paid', { amount: sale.paidLabel })}</span>
          </span>
        </RowLine>
        {note && (
          <span
            className={isOpen ? 'block text-small wrap-anywhere' : 'block truncate text-small text-ink-muted'}
          >
            {note}
          </span>
        )}
      </ButtonRow>
      {isOpen && actions.mayTakeBack(sale) && <OpenSaleButtons sale={sale} {...actions} />}
    </div>
  );
}

/** The void is offered even where it is blocked: its sheet says why. A correction appears beside it, not in its place. */
function OpenSaleButtons({
  sale,
  onVoid,
  onCorrect,
}: Omit<OpenSaleActions, 'mayTakeBack'> & { sale: OpenSaleRow }) {
  const t = useText(translateDetailText);
  const { id, isDebtEntry, voidActionLabel } = sale;
  // Only a debt entry loads a preview; an ordinary sale resolves to null and gets the void button
  // alone. For a debt entry the correction button waits for the preview and shows only if canVoid
  // is true, so a blocked entry also keeps just the void button. Both values the query reads are
  // in its dependencies, so it does not go on with those of another sale.
  const preview = useLiveQuery(async () => (isDebtEntry ? loadSaleVoidPreview(id) : null), [id, isDebtEntry]);
  return (
    <div className="flex animate-item-in flex-wrap-reverse justify-end gap-2 px-4 pb-3">
      {preview?.eligibility.canVoid && (
        <Button look="secondary" compact onClick={() => onCorrect(id)}>
          {t('customers.openSales.correctDebt')}
        </Button>
      )}
      <Button look="secondary" compact isDanger onClick={() => onVoid(id)}>
        {voidActionLabel}
      </Button>
    </div>
  );
}
