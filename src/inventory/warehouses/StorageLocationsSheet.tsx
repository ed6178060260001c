// Where the goods lie: the warehouses in their order, and what stands on their shelves.
import { useMemo, useState } from 'react';
import { useCurrentStore } from '../../session/use-current-store';
import { BottomSheet } from '../../ui/BottomSheet';
import { useLocale } from '../../ui/LocaleProvider';
import { TabPanel, TabStrip } from '../../ui/TabStrip';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { WarehouseMapEditor } from '../map/editor/WarehouseMapEditor';
import { buildMapProductOptions } from '../map/finding/map-product-options';
import { deleteWarehouseMapLevel, saveWarehouseMapLevel } from '../map/save-map-level';
import { labelStoreLocations } from '../store-locations';
import { loadStorage, type Storage } from './load-storage';
import { translateStorageText } from './storage-texts';
import { WarehouseList } from './WarehouseList';

type StorageTab = 'warehouses' | 'map';

const tabsId = 'storage';

export interface StorageLocationsSheetProps {
  /** The owner; all others only look. */
  canManage: boolean;
  onClose: () => void;
}

export function StorageLocationsSheet({ canManage, onClose }: StorageLocationsSheetProps) {
  const t = useText(translateStorageText);
  const [tab, setTab] = useState<StorageTab>('warehouses');
  const currentStore = useCurrentStore();
  const storage = useLiveQuery(
    async () => (currentStore === undefined ? undefined : loadStorage(currentStore, canManage)),
    [currentStore, canManage],
  );
  return (
    <BottomSheet
      fullScreen
      title={t(`mobileStorage.title.${canManage ? 'owner' : 'seller'}.${tab}`)}
      onClose={onClose}
    >
      <TabStrip
        id={tabsId}
        label={t('mobileStorage.tabs.aria')}
        tabs={[
          { value: 'warehouses', label: t('mobileStorage.tab.warehouses') },
          { value: 'map', label: t('mobileStorage.tab.map') },
        ]}
        value={tab}
        onChange={setTab}
        className="-mx-4 border-b border-line"
      />
      <TabPanel id={tabsId} value={tab}>
        {storage && tab === 'warehouses' && <WarehouseList storage={storage} canManage={canManage} />}
        {storage && tab === 'map' && <StorageMap storage={storage} canManage={canManage} />}
      </TabPanel>
    </BottomSheet>
  );
}

function StorageMap({ storage, canManage }: { storage: Storage; canManage: boolean }) {
  const { locale } = useLocale();
  const t = useText(translateStorageText);
  const { products, variants, stores, stockByLocation } = storage;
  const unnamedLabel = t('mobileStorage.product.unnamed');
  const productOptions = useMemo(
    () => buildMapProductOptions({ products, variants, unnamedLabel, locale }),
    [products, variants, unnamedLabel, locale],
  );
  const { locations, levels } = useMemo(() => {
    const shown = storage.locations.filter(({ isActive }) => canManage || isActive);
    const shownIds = new Set(shown.map(({ id }) => id));
    return {
      locations: labelStoreLocations(shown, stores, null),
      levels: canManage ? storage.levels : storage.levels.filter((level) => shownIds.has(level.locationId)),
    };
  }, [storage, stores, canManage]);
  return (
    <WarehouseMapEditor
      mode={canManage ? 'editor' : 'finder'}
      locations={locations}
      levels={levels}
      productOptions={productOptions}
      stockByVariantLocation={stockByLocation}
      canEdit={canManage}
      canEditCellContents={canManage}
      onSaveLevel={saveWarehouseMapLevel}
      onDeleteLevel={deleteWarehouseMapLevel}
    />
  );
}
