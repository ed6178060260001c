import { formatCount } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { Hero, HeroFigure } from '../../ui/Hero';
import { useLocale } from '../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../ui/Money';
import { BackRow } from '../../ui/PageHeader';
import { useText } from '../../ui/use-text';
import { purchaseUnitForms } from '../ui/unit-forms';
import { useWayToPurchases } from '../ui/use-way-to-purchases';
import type { SupplierAccountView } from './supplier-account';
import { type SupplierTextKey, translateSupplierText } from './supplier-texts';

interface SupplierHeroProps {
  account: SupplierAccountView;
  onEdit: () => void;
}

export function SupplierHero({ account, onEdit }: SupplierHeroProps) {
  const { locale } = useLocale();
  const t = useText(translateSupplierText);
  const toPurchases = useWayToPurchases();
  const { supplier, balanceLocal, purchaseCount } = account;
  const { caption, tone } = balanceLook(balanceLocal);
  return (
    <Hero>
      <BackRow
        label={t('mobileSupplier.action.backToPurchases')}
        onBack={toPurchases}
        action={
          <Button look="text" onClick={onEdit}>
            {t('mobileSupplier.action.edit')}
          </Button>
        }
      />
      <div className="flex flex-wrap items-start justify-between gap-x-3">
        <h1 className="min-w-0 flex-[1_1_8rem] text-title wrap-anywhere">{supplier.name}</h1>
        <Badge tone="warning" className="my-[3px] ml-auto">
          {`${t(`mobileSupplier.region.${supplier.region}`)} · ${supplier.currency}`}
        </Badge>
      </div>
      {supplier.note && <p className="text-small text-ink-muted wrap-anywhere">{supplier.note}</p>}
      <div className="mt-3 -mb-2">
        <HeroFigure
          caption={t(caption)}
          aside={<Badge>{formatCount(purchaseCount, locale, purchaseUnitForms)}</Badge>}
        >
          <Money size="figure" tone={tone} className="mx-0! px-0!">
            {formatScaledAmountWithCurrency(Math.abs(balanceLocal), supplier.currency, locale)}
          </Money>
        </HeroFigure>
      </div>
    </Hero>
  );
}

/** The words say who owes whom, so the amount needs no sign. */
function balanceLook(balance: number): { caption: SupplierTextKey; tone: MoneyProps['tone'] } {
  if (balance > 0) return { caption: 'mobileSupplier.balance.weOwe', tone: 'debt' };
  if (balance < 0) return { caption: 'mobileSupplier.balance.owesUs', tone: 'in' };
  return { caption: 'mobileSupplier.balance.closed', tone: 'plain' };
}
