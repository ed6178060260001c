import { Users } from 'lucide-react';
import { Link } from 'react-router';
import { formatCount } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { PlusIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { textButtonStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { supplierRegionLabel } from '../ui/labels';
import { SupplierBalanceLabel } from '../ui/SupplierBalanceLabel';
import { openPurchaseUnitForms } from '../ui/unit-forms';
import type { ProcurementOverview, SupplierOverviewRow } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import type { PurchaseSheetsState } from './sheets/use-purchase-sheets';

interface SuppliersSectionProps {
  overview: ProcurementOverview;
  sheets: PurchaseSheetsState;
}

export function SuppliersSection({ overview, sheets }: SuppliersSectionProps) {
  const t = useText(translatePurchasesText);
  const { supplierRows, debtTotals } = overview;
  if (supplierRows.length === 0) {
    return (
      <Band>
        <EmptyState
          icon={<Users className="size-7" />}
          title={t('mobileProcurement.suppliers.empty')}
          action={
            <Button look="secondary" onClick={() => sheets.openSupplier()}>
              {t('mobileProcurement.suppliers.add')}
            </Button>
          }
        >
          {t('mobileProcurement.suppliers.emptyHint')}
        </EmptyState>
      </Band>
    );
  }
  return (
    <div className="pt-2">
      {debtTotals.length > 0 && <DebtTotals totals={debtTotals} />}
      <Band divided>
        <div className="flex flex-wrap items-center justify-between gap-x-3 px-4 py-1">
          <span className="text-small text-ink-muted">{t('mobileProcurement.suppliers.description')}</span>
          <Button
            look="text"
            className="ml-auto"
            icon={<PlusIcon className="size-5" />}
            onClick={() => sheets.openSupplier()}
          >
            {t('mobileProcurement.suppliers.addShort')}
          </Button>
        </div>
        {supplierRows.map((supplier) => (
          <SupplierRow key={supplier.supplierId} supplier={supplier} sheets={sheets} />
        ))}
      </Band>
    </div>
  );
}

function DebtTotals({ totals }: { totals: ProcurementOverview['debtTotals'] }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  return (
    <Band className="flex flex-wrap items-start justify-between gap-x-3 px-4 py-3">
      <h2 className="text-heading">{t('mobileProcurement.suppliers.debtTotal')}</h2>
      <div className="ml-auto grid justify-items-end gap-1">
        {totals.map(({ currency, amount }) => (
          <Money key={currency} size="heading" tone="debt">
            {formatScaledAmountWithCurrency(amount, currency, locale)}
          </Money>
        ))}
      </div>
    </Band>
  );
}

function SupplierRow({ supplier, sheets }: { supplier: SupplierOverviewRow; sheets: PurchaseSheetsState }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const { supplierId, region, openPurchaseCount } = supplier;
  return (
    <article aria-label={supplier.supplierName} className="px-4 pt-2">
      <div className="flex flex-wrap items-start gap-x-3">
        <div className="min-w-0 flex-[1_1_8rem]">
          <h3 className="font-semibold wrap-anywhere">{supplier.supplierName}</h3>
          <p className="text-small text-ink-muted">
            {`${supplierRegionLabel(region, locale)} · ${formatCount(openPurchaseCount, locale, openPurchaseUnitForms)}`}
          </p>
        </div>
        <SupplierBalanceLabel value={supplier.balanceLocal} currency={supplier.currency} />
      </div>
      <div className="flex flex-wrap items-center gap-x-6">
        <Button look="text" onClick={() => sheets.openPayment(supplier)}>
          {t('mobileProcurement.suppliers.payment')}
        </Button>
        <Button look="text" onClick={() => sheets.openSupplier(supplierId)}>
          {t('mobileProcurement.action.edit')}
        </Button>
        <Link to={`/suppliers/${supplierId}`} className={`${textButtonStyle} ml-auto`}>
          {t('mobileProcurement.suppliers.account')}
        </Link>
      </div>
    </article>
  );
}
