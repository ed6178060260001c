import { toDayKey } from '../../src/domain/format/days';
import { parseTables, type Tables, times, yearId, yearSize } from './year';

const supplierCount = 20;
const purchaseCount = 300;
const linesOfPurchase = 10;
const lineCount = purchaseCount * linesOfPurchase;
const cargoCount = 30;

const day = 86_400_000;

/** What a busy shop orders in a year: most of it has come, the last months are on the road. */
export function buildYearOfPurchases(now: number): Tables {
  const at = (share: number) => Math.floor(now - 365 * day + share * 364 * day);
  const stamps = (time: number) => ({ createdAt: time, updatedAt: time, note: null });
  const suppliers = times(supplierCount, (index) => {
    const name = `Поставщик ${index}`;
    const place = index % 3 ? { region: 'china', currency: 'CNY' } : { region: 'bishkek', currency: 'KGS' };
    return {
      id: yearId(20, index),
      name,
      searchText: name.toLowerCase(),
      ...place,
      isActive: true,
      ...stamps(at(0)),
    };
  });
  const purchases = times(purchaseCount, (index) => {
    const orderedAt = at(index / purchaseCount);
    return {
      id: yearId(21, index),
      supplierId: yearId(20, index % supplierCount),
      mode: 'operational',
      orderedDayKey: toDayKey(orderedAt),
      orderedAt,
      ...stamps(orderedAt),
    };
  });
  const purchaseLines = times(lineCount, (index) => {
    const purchase = Math.floor(index / linesOfPurchase);
    const goods = index % yearSize.products;
    return {
      id: yearId(22, index),
      purchaseId: yearId(21, purchase),
      modelName: `Куртка ${100 + goods}`,
      category: 'Куртка',
      color: 'синий',
      sizeRangeText: '46-54',
      piecesPerPack: 10,
      orderedQuantityPieces: 100,
      orderedUnitPriceLocal: 600_000 + 10_000 * (index % 50),
      linkedProductId: yearId(1, goods),
      linkedVariantId: yearId(2, goods),
      ...stamps(at(purchase / purchaseCount) + index),
    };
  });
  const isReceived = (index: number) => index < lineCount * 0.8;
  const purchaseReceipts = purchaseLines
    .filter((_line, index) => isReceived(index))
    .map((line, index) => ({
      id: yearId(23, index),
      purchaseId: line.purchaseId,
      purchaseLineId: line.id,
      receivedDayKey: toDayKey(line.createdAt + 20 * day),
      receivedAt: line.createdAt + 20 * day,
      receivedQuantityPieces: 100,
      receivedPackCount: 10,
      receivedLooseQuantity: 0,
      piecesPerPackSnapshot: 10,
      actualUnitPriceLocal: line.orderedUnitPriceLocal,
      cargoUsdPerUnit: 5_000,
      usdToLocalRate: 72_000,
      usdToUzsRate: 126_500_000,
      cargoType: null,
      weightText: null,
      volumeText: null,
      calculatedUnitCostUzs: 110_000,
      finalUnitCostUzs: 110_000,
      wholesalePriceUzs: 130_000,
      retailPriceUzs: 160_000,
      note: null,
      createdAt: line.createdAt + 20 * day,
    }));
  const procurementCargoes = times(cargoCount, (index) => ({
    id: yearId(24, index),
    cargoKind: 'bag',
    label: `A-${index}`,
    totalCostUsd: 4_000_000,
    ...stamps(now),
  }));
  const procurementCargoItems = purchaseLines
    .filter((_line, index) => !isReceived(index) && index % 2 === 0)
    .map((line, index) => ({
      id: yearId(25, index),
      cargoId: yearId(24, index % cargoCount),
      purchaseLineId: line.id,
      allocatedQuantityPieces: 100,
      ...stamps(now),
    }));
  const supplierPayments = times(purchaseCount, (index) => ({
    id: yearId(26, index),
    supplierId: yearId(20, index % supplierCount),
    dayKey: toDayKey(at(index / purchaseCount)),
    amountLocal: 500_000_000,
    ...stamps(at(index / purchaseCount)),
  }));
  return parseTables({
    suppliers,
    purchases,
    purchaseLines,
    purchaseReceipts,
    procurementCargoes,
    procurementCargoItems,
    supplierPayments,
  });
}
