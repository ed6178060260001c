// Where the goods lie: the warehouses in their order, and what stands on their shelves.
import { type Ref, useMemo, useRef, useState } from 'react';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { useCurrentStore } from '../../session/use-current-store';
import { loadLocalWarehouseMapLevels } from '../../store/table-readers';
import { BottomSheet } from '../../ui/BottomSheet';
import { useLocale } from '../../ui/LocaleProvider';
import { TabPanel, TabStrip } from '../../ui/TabStrip';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { WarehouseMapEditor } from '../map/editor/WarehouseMapEditor';
import { buildMapProductOptions } from '../map/finding/map-product-options';
import { deleteWarehouseMapLevel, saveWarehouseMapLevel } from '../map/save-map-level';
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
  const mapStepBackRef = useRef<() => boolean>(null);
  const currentStore = useCurrentStore();
  const storage = useLiveQuery(
    async () => (currentStore === undefined ? undefined : loadStorage(currentStore, canManage)),
    [currentStore, canManage],
  );
  const levels = useLiveQuery(() => loadLocalWarehouseMapLevels());
  return (
    <BottomSheet
      fullScreen
      title={t(`mobileStorage.title.${canManage ? 'owner' : 'seller'}.${tab}`)}
      onStepBack={() => mapStepBackRef.current?.() ?? false}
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
        {storage && levels && tab === 'warehouses' && (
          <WarehouseList storage={storage} levels={levels} canManage={canManage} />
        )}
        {storage && levels && tab === 'map' && (
          <StorageMap storage={storage} levels={levels} canManage={canManage} stepBackRef={mapStepBackRef} />
        )}
      </TabPanel>
    </BottomSheet>
  );
}

interface StorageMapProps {
  storage: Storage;
  levels: readonly WarehouseMapLevel[];
  canManage: boolean;
  stepBackRef: Ref<() => boolean>;
}

function StorageMap({ storage, levels, canManage, stepBackRef }: StorageMapProps) {
  const { locale } = useLocale();
  const t = useText(translateStorageText);
  const { products, variants, stock } = storage;
  const unnamedLabel = t('mobileStorage.product.unnamed');
  const productOptions = useMemo(
    () => buildMapProductOptions({ products, variants, unnamedLabel, locale }),
    [products, variants, unnamedLabel, locale],
  );
  return (
    <WarehouseMapEditor
      mode={canManage ? 'editor' : 'finder'}
      locations={storage.locations}
      levels={levels}
      productOptions={productOptions}
      stockByVariantLocation={stock.byVariantAndPlace}
      canEdit={canManage}
      canEditCellContents={canManage}
      stepBackRef={stepBackRef}
      onSaveLevel={saveWarehouseMapLevel}
      onDeleteLevel={deleteWarehouseMapLevel}
    />
  );
}
