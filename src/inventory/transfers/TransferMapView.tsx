// Shows on the map where a line's goods stand.
import { type Ref, useMemo } from 'react';
import { loadCurrentGoods } from '../../store/figures/current-goods';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadLocalWarehouseMapLevels } from '../../store/table-readers';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import type { MapFocusRequest } from '../map/editor/map-editor-props';
import { WarehouseMapEditor } from '../map/editor/WarehouseMapEditor';
import { buildMapProductOptions } from '../map/finding/map-product-options';
import { saveWarehouseMapLevel } from '../map/save-map-level';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';

interface TransferMapViewProps
  extends Pick<TransferDraftSheetProps, 'rows' | 'historyLocations' | 'canEditMapCells'> {
  focusRequest: MapFocusRequest | null;
  stepBackRef: Ref<() => boolean>;
}

export function TransferMapView({
  rows,
  historyLocations,
  canEditMapCells,
  focusRequest,
  stepBackRef,
}: TransferMapViewProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const data = useLiveQuery(readMapData);
  const unnamedLabel = t('mobileProducts.transferDraft.fallback.unnamed');
  const productOptions = useMemo(
    () => (data ? buildMapProductOptions({ ...data, unnamedLabel, locale }) : []),
    [data, unnamedLabel, locale],
  );
  const stockByVariantLocation = useMemo(
    () =>
      new Map(
        rows.map(({ variantId, onHandByLocationId }) => [
          variantId,
          new Map(Object.entries(onHandByLocationId)),
        ]),
      ),
    [rows],
  );
  const locations = useMemo(() => historyLocations.filter(({ isActive }) => isActive), [historyLocations]);
  if (!data) return null;
  return (
    <WarehouseMapEditor
      mode="finder"
      locations={locations}
      levels={data.levels}
      productOptions={productOptions}
      stockByVariantLocation={stockByVariantLocation}
      canEdit={false}
      canEditCellContents={canEditMapCells}
      focusRequest={focusRequest}
      stepBackRef={stepBackRef}
      onSaveLevel={saveWarehouseMapLevel}
      onDeleteLevel={async () => {}}
    />
  );
}

async function readMapData() {
  const pendingChanges = await loadOverlayPendingChanges();
  const [goods, levels] = await Promise.all([
    loadCurrentGoods(pendingChanges),
    loadLocalWarehouseMapLevels(pendingChanges),
  ]);
  return { ...goods, levels };
}
