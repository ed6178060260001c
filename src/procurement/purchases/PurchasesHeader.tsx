import { ClipboardList, PackageCheck, Truck, Users } from 'lucide-react';
import type { ReactNode } from 'react';
import { type CountForms, formatCount, formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { Button } from '../../ui/Button';
import { IconButton } from '../../ui/IconButton';
import { PlusIcon, TrendLineIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { PageHeader } from '../../ui/PageHeader';
import { bandStyle, classNames } from '../../ui/styles';
import { TabStrip } from '../../ui/TabStrip';
import { useText } from '../../ui/use-text';
import {
  cargoInTransitUnitForms,
  purchaseUnitForms,
  receiptOperationUnitForms,
  receivingPositionUnitForms,
  supplierUnitForms,
} from '../ui/unit-forms';
import type { ProcurementOverview } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import type { PurchaseList } from './use-purchase-list';
import { type PurchasesSection, type PurchasesTab, purchasesSections } from './use-purchases-tab';
import type { Receiving } from './use-receiving';

export const purchasesTabsId = 'procurement';

interface PurchasesHeaderProps {
  tab: PurchasesTab;
  overview: ProcurementOverview;
  list: PurchaseList;
  receiving: Receiving;
  onSectionChange: (section: PurchasesSection) => void;
  onToggleReport: () => void;
  onCreate: () => void;
}

const sectionIcons: Readonly<Record<PurchasesSection, ReactNode>> = {
  receiving: <PackageCheck className="size-6" />,
  purchases: <ClipboardList className="size-6" />,
  cargo: <Truck className="size-6" />,
  suppliers: <Users className="size-6" />,
};

export function PurchasesHeader({
  tab,
  onSectionChange,
  onToggleReport,
  onCreate,
  ...shown
}: PurchasesHeaderProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const isReport = tab === 'reports';
  const reportLabel = t(
    isReport ? 'mobileProcurement.purchases.report.close' : 'mobileProcurement.purchases.report.open',
  );
  const counts: Record<PurchasesSection, number> = {
    receiving: shown.overview.unassignedTransitLineRows.length,
    purchases: shown.list.currentCount,
    cargo: shown.receiving.searchedCargoes.length,
    suppliers: 0,
  };
  return (
    <div className={classNames(bandStyle, 'mb-0!')}>
      <PageHeader
        title={t('mobileProcurement.purchases.title')}
        status={
          <span role="status">
            {isReport ? t('mobileProcurement.purchases.summary.report') : sectionStatus(tab, shown, locale)}
          </span>
        }
        action={
          <div className="ml-auto flex items-center gap-2">
            <IconButton
              label={reportLabel}
              title={isReport ? reportLabel : t('mobileProcurement.purchases.report.title')}
              aria-pressed={isReport}
              className={isReport ? 'bg-action-tint text-action-ink' : 'text-ink-muted'}
              onClick={onToggleReport}
            >
              <TrendLineIcon className="size-5.5" />
            </IconButton>
            <Button
              icon={<PlusIcon className="size-5" />}
              aria-label={t('mobileProcurement.purchases.createLabel')}
              onClick={onCreate}
            >
              {t('mobileProcurement.purchases.create')}
            </Button>
          </div>
        }
      />
      {!isReport && (
        <div data-tour="mobile-purchases-tabs" className="border-b border-line">
          <TabStrip
            id={purchasesTabsId}
            look="sections"
            label={t('mobileProcurement.purchases.tabs.label')}
            tabs={purchasesSections.map((section) => ({
              value: section,
              label: t(`mobileProcurement.purchases.tabs.${section}`),
              icon: sectionIcons[section],
              count: counts[section] && formatNumber(counts[section], locale),
            }))}
            value={tab}
            onChange={onSectionChange}
          />
        </div>
      )}
    </div>
  );
}

function sectionStatus(
  section: PurchasesSection,
  { overview, list, receiving }: Pick<PurchasesHeaderProps, 'overview' | 'list' | 'receiving'>,
  locale: UiLocale,
): string {
  const count = (rows: readonly unknown[], forms: CountForms) => formatCount(rows.length, locale, forms);
  if (section === 'purchases') return count(list.searchedRows, purchaseUnitForms);
  if (section === 'cargo') return count(receiving.searchedCargoes, cargoInTransitUnitForms);
  if (section === 'suppliers') return count(overview.supplierRows, supplierUnitForms);
  return receiving.view === 'accepted'
    ? count(receiving.searchedReceipts, receiptOperationUnitForms)
    : count(overview.unassignedTransitLineRows, receivingPositionUnitForms);
}
