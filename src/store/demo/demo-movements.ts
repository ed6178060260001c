import { generateUuid } from '../../domain/records/ids';
import { defaultContainerLocations, defaultStoreLocationId } from '../../domain/records/locations';
import type { Sale } from '../../domain/records/sales';
import { buildStockMovement, type StockLot, type StockMovement } from '../../domain/records/stock';
import type { DemoCatalogue } from './demo-catalogue';
import type { DemoMoments } from './demo-moments';
import type { DemoTrade } from './demo-trade';

const [firstContainer] = defaultContainerLocations;

export function buildDemoMovements(
  { lots }: DemoCatalogue,
  { wholesale, retail }: DemoTrade,
  { twoDaysAgo, yesterday }: DemoMoments,
): StockMovement[] {
  const transferGroupId = generateUuid();
  return [
    buildMovement(lots.blackClassic, twoDaysAgo, {
      locationId: firstContainer.id,
      movementType: 'receive',
      quantityDelta: 20,
      note: 'Приход в контейнер C1',
    }),
    buildMovement(lots.blackClassic, yesterday, {
      locationId: firstContainer.id,
      movementType: 'transfer-out',
      quantityDelta: -10,
      note: 'Перенос в магазин',
      transferGroupId,
    }),
    buildMovement(lots.blackClassic, yesterday, {
      movementType: 'transfer-in',
      quantityDelta: 10,
      note: 'Из контейнера C1',
      transferGroupId,
    }),
    buildSaleMovement(lots.blackClassic, wholesale, 3),
    buildSaleMovement(lots.blackClassic, retail, 1),
    buildMovement(lots.blueLinen, yesterday, {
      movementType: 'receive',
      quantityDelta: 8,
      note: 'Приход сразу в магазин',
    }),
    buildSaleMovement(lots.blueLinen, wholesale, 2),
    buildMovement(lots.pinkKids, yesterday, {
      movementType: 'receive',
      quantityDelta: 5,
      note: 'Приход на витрину',
    }),
    buildSaleMovement(lots.pinkKids, retail, 1),
  ];
}

function buildSaleMovement(lot: StockLot, sale: Sale, pieces: number): StockMovement {
  return buildMovement(lot, sale.createdAt, {
    dayKey: sale.dayKey,
    movementType: 'sale',
    quantityDelta: -pieces,
    refSaleId: sale.id,
  });
}

function buildMovement(
  lot: StockLot,
  createdAt: number,
  fields: Pick<StockMovement, 'movementType' | 'quantityDelta'> & Partial<StockMovement>,
): StockMovement {
  return buildStockMovement({
    storeId: null,
    variantId: lot.variantId,
    locationId: defaultStoreLocationId,
    lotId: lot.id,
    createdAt,
    ...fields,
  });
}
