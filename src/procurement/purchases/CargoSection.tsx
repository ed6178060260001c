import { Truck } from 'lucide-react';
import { textLengthLimits } from '../../domain/records/limits';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { PlusIcon, SearchIcon } from '../../ui/icons';
import { SearchField } from '../../ui/SearchField';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { useText } from '../../ui/use-text';
import { CargoCard } from './CargoCard';
import { translatePurchasesText } from './purchases-texts';
import type { PurchaseSheetsState } from './sheets/use-purchase-sheets';
import type { Receiving } from './use-receiving';

interface CargoSectionProps {
  receiving: Receiving;
  /** Whether there is anything to put into a new one. */
  canCreate: boolean;
  sheets: PurchaseSheetsState;
}

export function CargoSection({ receiving, canCreate, sheets }: CargoSectionProps) {
  const t = useText(translatePurchasesText);
  const today = useLiveTodayDayKey();
  const { cargoes, searchedCargoes, query } = receiving;
  return (
    <>
      {cargoes.length > 0 && (
        <Band className="px-4 py-2">
          <SearchField
            label={t('mobileProcurement.receiving.searchLabel')}
            placeholder={t('mobileProcurement.purchases.search.cargo')}
            maxLength={textLengthLimits.searchQuery}
            value={query}
            onChange={receiving.setQuery}
          />
          {canCreate && (
            <div className="-mb-1 flex justify-end pt-1">
              <Button look="text" icon={<PlusIcon className="size-5" />} onClick={() => sheets.openCargo()}>
                {t('mobileProcurement.purchases.tabs.cargo')}
              </Button>
            </div>
          )}
        </Band>
      )}
      {searchedCargoes.map((cargo) => (
        <CargoCard
          key={cargo.cargoId}
          cargo={cargo}
          today={today}
          isExpanded={receiving.expandedCargoIds.has(cargo.cargoId)}
          onToggle={() => receiving.toggleCargo(cargo.cargoId)}
          sheets={sheets}
        />
      ))}
      {searchedCargoes.length === 0 && (
        <Band>
          {cargoes.length > 0 ? (
            <EmptyState
              icon={<SearchIcon className="size-7" />}
              title={t('mobileProcurement.empty.notFound')}
            />
          ) : (
            <EmptyState
              icon={<Truck className="size-7" />}
              title={t('mobileProcurement.cargo.empty')}
              action={
                canCreate && (
                  <Button look="secondary" onClick={() => sheets.openCargo()}>
                    {t('mobileProcurement.receiving.createCargo')}
                  </Button>
                )
              }
            >
              {t(
                canCreate
                  ? 'mobileProcurement.cargo.empty.groupHint'
                  : 'mobileProcurement.cargo.empty.purchaseHint',
              )}
            </EmptyState>
          )}
        </Band>
      )}
    </>
  );
}
