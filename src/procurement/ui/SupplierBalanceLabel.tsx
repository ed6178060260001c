// Who owes whom: the words say it, so the amount needs no sign.
import type { ReactNode } from 'react';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../domain/records/procurement';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useText } from '../../ui/use-text';
import { translateProcurementText } from './procurement-texts';

interface SupplierBalanceLabelProps {
  /** Above 0 we owe the supplier, below 0 he owes us. */
  value: number;
  currency: SupplierCurrency;
}

export function SupplierBalanceLabel({ value, currency }: SupplierBalanceLabelProps) {
  const { locale } = useLocale();
  const t = useText(translateProcurementText);
  if (value === 0) {
    return (
      <BalanceLines caption={t('mobileProcurement.balance.label')}>
        <span className="font-semibold text-success">{t('mobileProcurement.balance.closed')}</span>
      </BalanceLines>
    );
  }
  const isOurDebt = value > 0;
  return (
    <BalanceLines
      caption={t(isOurDebt ? 'mobileProcurement.balance.ours' : 'mobileProcurement.balance.theirs')}
    >
      <Money tone={isOurDebt ? 'debt' : 'in'}>
        {formatScaledAmountWithCurrency(Math.abs(value), currency, locale)}
      </Money>
    </BalanceLines>
  );
}

function BalanceLines({ caption, children }: { caption: string; children: ReactNode }) {
  return (
    <span className="ml-auto block text-right">
      <span className="block text-small text-ink-muted">{caption}</span>
      {children}
    </span>
  );
}
