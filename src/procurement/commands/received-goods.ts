// Where received pieces go: goods of the catalogue, a lot of their own, a place and its store.

import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { normalizeOptionalText } from '../../domain/records/names';
import type { PurchaseLine } from '../../domain/records/procurement';
import { buildReceivedStock } from '../../domain/records/stock';
import type { Writer } from '../../session/begin-write';
import { hasOnlyVoidReceipts } from '../rules/line-quantities';
import { refusal } from '../rules/refusal-texts';
import { assertPositiveCost } from '../rules/whole-quantities';
import type { PurchaseBundle } from './purchase-bundle';
import { resolveReceiptCatalogItem } from './receipt-catalogue-item';
import type { PurchaseReceiveInput } from './receive-input';
import { requireActiveLocation, resolveStockOperationStore } from './stock-operation-store';

export const historicalGoods = {
  product: null,
  productBaseUpdatedAt: null,
  variant: null,
  variantBaseUpdatedAt: null,
  lot: null,
  movement: null,
  links: { linkedProductId: null, linkedVariantId: null },
};

interface ReceivedGoods {
  input: PurchaseReceiveInput;
  line: PurchaseLine;
  bundle: PurchaseBundle;
  finalUnitCostUzs: number;
}

export async function stockReceivedGoods(
  { input, line, bundle, finalUnitCostUzs }: ReceivedGoods,
  { storeContext }: Writer,
  now: number,
  pendingChanges: readonly LocalPendingChange[],
) {
  assertPositiveCost(finalUnitCostUzs, 'receipt.noCost');
  if (!input.locationId) throw refusal('receipt.choosePlace');
  const { id: locationId } = await requireActiveLocation(input.locationId, pendingChanges);
  const existingProductId = input.existingProductId ?? null;
  const existingVariantId = input.existingVariantId ?? null;
  const { linkedProductId, linkedVariantId, ...catalogueChanges } = await resolveReceiptCatalogItem(
    {
      line: withoutLooseLink(line, bundle, { existingProductId, existingVariantId }),
      orderedLines: bundle.lines,
      existingProductId,
      existingVariantId,
      finalUnitCostUzs,
      wholesalePriceUzs: input.wholesalePriceUzs,
      retailPriceUzs: input.retailPriceUzs,
      now,
    },
    pendingChanges,
  );
  const { lot, movement } = buildReceivedStock({
    storeId: await resolveStockOperationStore(locationId, storeContext, pendingChanges),
    variantId: linkedVariantId,
    locationId,
    quantity: input.receivedQuantityPieces,
    unitCost: finalUnitCostUzs,
    originRef: line.id,
    dayKey: input.receivedDayKey,
    note: normalizeOptionalText(input.note),
    createdAt: now,
  });
  return { ...catalogueChanges, lot, movement, links: { linkedProductId, linkedVariantId } };
}

/** Goods that were received into the wrong product and taken back are received anew into what the form says. */
function withoutLooseLink(
  line: PurchaseLine,
  bundle: PurchaseBundle,
  form: { existingProductId: string | null; existingVariantId: string | null },
): PurchaseLine {
  const isConfirmed =
    form.existingProductId === line.linkedProductId && form.existingVariantId === line.linkedVariantId;
  const isLoose = hasOnlyVoidReceipts({ purchaseLineId: line.id, ...bundle });
  return isLoose && !isConfirmed ? { ...line, ...historicalGoods.links } : line;
}
