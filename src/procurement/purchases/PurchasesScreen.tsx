// Everything that is bought: ordered, on the road, received, paid.
import { useState } from 'react';
import { Band } from '../../ui/Band';
import { useLocale } from '../../ui/LocaleProvider';
import { ListLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { TabPanel } from '../../ui/TabStrip';
import { useToast } from '../../ui/toasts';
import { useAskedForm } from '../../ui/use-asked-form';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { usePurchasesVisit, useRememberedSection } from '../ui/use-way-to-purchases';
import { CargoSection } from './CargoSection';
import { PurchaseFilterBar } from './filters/PurchaseFilterBar';
import { PurchaseFiltersSheet } from './filters/PurchaseFiltersSheet';
import { usePurchaseFilters } from './filters/use-purchase-filters';
import { loadProcurementOverview } from './overview/load-procurement-overview';
import type { ProcurementOverview } from './overview/procurement-overview';
import { PurchasesHeader, purchasesTabsId } from './PurchasesHeader';
import { PurchasesSection } from './PurchasesSection';
import { translatePurchasesText } from './purchases-texts';
import { ReceivingSection } from './ReceivingSection';
import { ProcurementReportView } from './report/ProcurementReportView';
import { SuppliersSection } from './SuppliersSection';
import { PurchaseSheets } from './sheets/PurchaseSheets';
import { isReceiptWithoutGoods, usePurchaseSheets } from './sheets/use-purchase-sheets';
import { usePurchaseList } from './use-purchase-list';
import { useKeptChoice, useReturnedChoice } from './use-purchases-return';
import { type PurchasesSection as Section, usePurchasesTab } from './use-purchases-tab';
import { useReceiving } from './use-receiving';

export function PurchasesScreen() {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const overview = useLiveQuery(() => loadProcurementOverview(locale), [locale]);
  return (
    <PageFrame
      data={overview}
      loading={
        <ListLoadingState
          title={t('mobileProcurement.purchases.loadingTitle')}
          detail={t('mobileProcurement.purchases.loadingDetail')}
        />
      }
    >
      {(loaded) => <Purchases overview={loaded} />}
    </PageFrame>
  );
}

function Purchases({ overview }: { overview: ProcurementOverview }) {
  const t = useText(translatePurchasesText);
  const visit = usePurchasesVisit();
  const returned = useReturnedChoice(visit);
  const { tab, openSection, toggleReport } = usePurchasesTab();
  useRememberedSection(tab, visit);
  const filters = usePurchaseFilters(overview, returned.filters);
  const list = usePurchaseList(overview, filters, returned.list);
  const receiving = useReceiving(overview, returned.receiving);
  useKeptChoice(visit, { filters, list, receiving });
  const sheets = usePurchaseSheets();
  const toast = useToast();
  useAskedForm((name) => {
    if (!isReceiptWithoutGoods(name, overview)) return sheets.openForm(name, overview);
    toast.info(t('mobileProcurement.receiving.nothingLeft.title'), {
      description: t('mobileProcurement.receiving.nothingLeft.detail'),
    });
    return true;
  });
  const [isFiltering, setFiltering] = useState(false);
  const openFilters = () => setFiltering(true);
  const hasFilters = filters.isSet || overview.purchaseRows.length > 0;

  function changeSection(section: Section) {
    if (section !== tab) receiving.setQuery('');
    openSection(section);
  }

  const filterBar = hasFilters && <PurchaseFilterBar summary={filters.summary} onOpen={openFilters} />;
  return (
    <>
      <PurchasesHeader
        tab={tab}
        overview={overview}
        list={list}
        receiving={receiving}
        onSectionChange={changeSection}
        onToggleReport={toggleReport}
        onCreate={sheets.openPurchase}
      />
      {tab === 'reports' ? (
        <>
          {filterBar && <Band>{filterBar}</Band>}
          <ProcurementReportView
            overview={overview}
            filters={filters}
            onChangeFilters={openFilters}
            onCreatePurchase={sheets.openPurchase}
          />
        </>
      ) : (
        <TabPanel id={purchasesTabsId} value={tab}>
          {tab === 'receiving' && (
            <ReceivingSection
              overview={overview}
              receiving={receiving}
              sheets={sheets}
              onOpenCargoes={() => changeSection('cargo')}
            />
          )}
          {tab === 'purchases' && (
            <Band>
              {filterBar}
              <PurchasesSection list={list} isFiltered={filters.isSet} onResetFilters={filters.reset} />
            </Band>
          )}
          {tab === 'cargo' && (
            <CargoSection
              receiving={receiving}
              canCreate={overview.unassignedTransitLineRows.length > 0}
              sheets={sheets}
            />
          )}
          {tab === 'suppliers' && <SuppliersSection overview={overview} sheets={sheets} />}
        </TabPanel>
      )}
      {isFiltering && (
        <PurchaseFiltersSheet
          isReport={tab === 'reports'}
          filters={filters}
          suppliers={overview.supplierRows}
          onClose={() => setFiltering(false)}
        />
      )}
      <PurchaseSheets sheets={sheets} overview={overview} />
    </>
  );
}
