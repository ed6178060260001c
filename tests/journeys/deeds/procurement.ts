import { cargoFieldsOf, saveCargo } from '../../../src/procurement/commands/cargoes';
import { correctProcurement } from '../../../src/procurement/commands/corrections';
import { archivePurchase } from '../../../src/procurement/commands/purchase-archive';
import { purchaseFieldsOf } from '../../../src/procurement/commands/purchase-form';
import {
  deletePurchase,
  savePurchase,
  setPurchaseEstimatedArrival,
} from '../../../src/procurement/commands/purchases';
import { voidPurchaseReceipt } from '../../../src/procurement/commands/receipt-voids';
import { receivePurchaseLine } from '../../../src/procurement/commands/receipts';
import { deletePurchaseShortage, recordPurchaseShortage } from '../../../src/procurement/commands/shortages';
import {
  createSupplierPayment,
  reverseSupplierPayment,
} from '../../../src/procurement/commands/supplier-payments';
import { saveSupplier, supplierFieldsOf } from '../../../src/procurement/commands/suppliers';
import {
  loadLocalProcurementCargoes,
  loadLocalProcurementCargoItems,
  loadLocalProducts,
  loadLocalPurchaseLines,
  loadLocalPurchaseReceipts,
  loadLocalPurchaseShortages,
  loadLocalPurchases,
  loadLocalSupplierPayments,
  loadLocalSuppliers,
} from '../../../src/store/table-readers';
import type { Random } from '../../random';
import { type DeedTable, nextWeek, today } from './deed';
import { anyPlace } from './places';

export const procurementDeeds: DeedTable = {
  meetSupplier: [
    1,
    async (random, note) => {
      await saveSupplier({ name: note, region: random.pick(['china', 'bishkek']) ?? 'china', note: null });
      return note;
    },
  ],
  editSupplier: [
    1,
    async (random, note) => {
      const supplier = random.pick(await loadLocalSuppliers());
      if (!supplier) return;
      const opened = supplierFieldsOf(supplier);
      await saveSupplier({ supplierId: supplier.id, ...opened, note, opened });
    },
  ],
  order: [
    4,
    async (random, note) => {
      await placeOrder(random, note);
      return note;
    },
  ],
  editOrder: [
    2,
    async (random, note) => {
      const purchase = random.pick(await loadLocalPurchases());
      if (!purchase) return;
      const lines = (await loadLocalPurchaseLines()).filter(({ purchaseId }) => purchaseId === purchase.id);
      const opened = purchaseFieldsOf(purchase, lines);
      const changed = opened.lines.map((line) => ({
        ...line,
        orderedQuantityPieces: line.orderedQuantityPieces + random.upTo(3),
      }));
      const added = random.chance(0.3) ? [await newLine(random, note)] : [];
      await savePurchase({ purchaseId: purchase.id, ...opened, lines: [...changed, ...added], opened });
    },
  ],
  expect: [
    1,
    async (random) => {
      const purchaseId = random.pick(await loadLocalPurchases())?.id ?? '';
      await setPurchaseEstimatedArrival({ purchaseId, estimatedArrivalDayKey: nextWeek() });
    },
  ],
  loadCargo: [
    4,
    async (random, note) => {
      const items = [
        {
          purchaseLineId: (await anyLine(random)).purchaseLineId,
          allocatedQuantityPieces: 1 + random.upTo(8),
        },
      ];
      const form = { cargoKind: 'bag', label: note, totalCostUsd: 10_000, note: null, items } as const;
      await saveCargo({ ...form, estimatedArrivalDayKey: nextWeek() });
      return note;
    },
  ],
  reloadCargo: [
    2,
    async (random) => {
      const cargo = random.pick(await loadLocalProcurementCargoes());
      if (!cargo) return;
      const ofCargo = (await loadLocalProcurementCargoItems()).filter(({ cargoId }) => cargoId === cargo.id);
      const opened = cargoFieldsOf(cargo, ofCargo, await loadLocalPurchaseReceipts());
      const items = opened.items.map((item) => ({ ...item, allocatedQuantityPieces: random.upTo(10) }));
      await saveCargo({ cargoId: cargo.id, ...opened, items, opened });
    },
  ],
  receive: [
    6,
    async (random, note) => {
      const line = await anyLine(random);
      const items = (await loadLocalProcurementCargoItems()).filter(
        ({ purchaseLineId }) => purchaseLineId === line.purchaseLineId,
      );
      const pieces = 1 + random.upTo(12);
      await receivePurchaseLine({
        purchaseId: line.purchaseId,
        purchaseLineId: line.purchaseLineId,
        cargoItemId: random.chance(0.7) ? random.pick(items)?.id : null,
        receivedDayKey: today(),
        receivedQuantityPieces: pieces,
        receivedPackCount: 0,
        receivedLooseQuantity: pieces,
        actualUnitPriceLocal: line.orderedUnitPriceLocal,
        cargoUsdPerUnit: 0,
        usdToLocalRate: 72_000,
        usdToUzsRate: 126_500_000,
        wholesalePriceUzs: 30_000,
        retailPriceUzs: 40_000,
        locationId: await anyPlace(random),
        note,
      });
      return note;
    },
  ],
  voidReceipt: [
    2,
    async (random) => voidPurchaseReceipt(random.pick(await loadLocalPurchaseReceipts())?.id ?? ''),
  ],
  miss: [
    3,
    async (random, note) => {
      const { purchaseId, purchaseLineId } = await anyLine(random);
      const quantityPieces = 1 + random.upTo(4);
      await recordPurchaseShortage({ purchaseId, purchaseLineId, quantityPieces, dayKey: today(), note });
      return note;
    },
  ],
  find: [
    2,
    async (random) => deletePurchaseShortage(random.pick(await loadLocalPurchaseShortages())?.id ?? ''),
  ],
  correctReceived: [
    3,
    async (random, note) => {
      const { purchaseId, purchaseLineId } = await anyLine(random);
      await correctProcurement({
        purchaseId,
        purchaseLineId,
        quantityDeltaPieces: random.upTo(6) - 3,
        amountLocalDelta: random.pick([0, 0, -5_000, 7_500]) ?? 0,
        locationId: await anyPlace(random),
        dayKey: today(),
        note,
      });
      return note;
    },
  ],
  paySupplier: [
    3,
    async (random, note) => {
      const supplierId = random.pick(await loadLocalSuppliers())?.id ?? '';
      const amountLocal = 1 + random.upTo(900_000);
      await createSupplierPayment({ supplierId, amountLocal, dayKey: today(), note });
      return note;
    },
  ],
  reversePayment: [
    2,
    async (random, note) => {
      const paymentId = random.pick(await loadLocalSupplierPayments())?.id ?? '';
      await reverseSupplierPayment({ paymentId, dayKey: today(), note });
      return note;
    },
  ],
  archiveOrder: [1, async (random, note) => archivePurchase(await anyOrder(random, note), note)],
  archiveDuplicate: [
    1,
    async (random, note) =>
      archivePurchase(await anyOrder(random, note), note, { offsetSupplierBalance: true }),
  ],
  deleteOrder: [1, async (random, note) => deletePurchase(await anyOrder(random, note))],
};

/** Often one that was entered by mistake a moment ago. */
async function anyOrder(random: Random, note: string): Promise<string> {
  if (random.chance(0.7)) return placeOrder(random, note);
  return random.pick(await loadLocalPurchases())?.id ?? '';
}

async function placeOrder(random: Random, note: string): Promise<string> {
  const mode = random.chance(0.9) ? 'operational' : 'historical';
  const lines = [await newLine(random, note), await newLine(random, note)].slice(random.upTo(2));
  const supplierId = random.pick(await loadLocalSuppliers())?.id ?? '';
  return savePurchase({ supplierId, mode, orderedDayKey: today(), note, lines });
}

async function newLine(random: Random, note: string) {
  const product = random.pick(await loadLocalProducts());
  return {
    modelName: product?.modelName ?? note,
    category: null,
    color: null,
    sizeRangeText: null,
    piecesPerPack: 10,
    orderedQuantityPieces: 5 + random.upTo(20),
    orderedUnitPriceLocal: 1_000 * (1 + random.upTo(500)),
    linkedProductId: random.chance(0.8) ? product?.id : null,
    note: null,
  };
}

async function anyLine(random: Random) {
  const line = random.pick(await loadLocalPurchaseLines());
  return {
    purchaseId: line?.purchaseId ?? '',
    purchaseLineId: line?.id ?? '',
    orderedUnitPriceLocal: line?.orderedUnitPriceLocal ?? 0,
  };
}
