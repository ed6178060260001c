import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  type ProcurementCorrection,
  type Purchase,
  procurementCorrectionSchema,
  purchaseSchema,
} from '../../domain/records/procurement';
import { ownNotes } from '../../domain/text/own-notes';
import type { Writer } from '../../session/begin-write';
import { purchaseArchiveMinVersion } from '../../update/client-capabilities';
import { purchaseLineContributions } from '../ledger/supplier-ledger';
import { nextActionTimestamp } from '../rules/moments';
import { hasActiveStockEffect, hasCargoAllocation, isTravelling } from '../rules/purchase-locks';
import { refusal } from '../rules/refusal-texts';
import { isArchivedPurchase } from '../rules/statuses';
import { emptyCargoesOf } from './cargoes';
import { requireProcurementOwner } from './procurement-owner';
import { type PurchaseBundle, requirePurchaseBundle } from './purchase-bundle';
import { writeReleasedChange } from './released-change';

export interface ArchivePurchaseOptions {
  /** For a purchase that was entered twice: nothing of it is owed any more. */
  offsetSupplierBalance?: boolean;
}

/** For good. The purchase stays in its supplier's account. */
export async function archivePurchase(
  purchaseId: string,
  reason: string,
  { offsetSupplierBalance = false }: ArchivePurchaseOptions = {},
): Promise<void> {
  const writer = await requireProcurementOwner();
  const archiveReason = normalizeOptionalText(reason);
  if (!archiveReason) throw new Error('Укажите причину архивации закупа.');
  return writeReleasedChange({
    session: writer.session,
    requiredVersionCode: purchaseArchiveMinVersion,
    refusalKey: 'archive.updateFirst',
    prepare: async (pendingChanges: readonly LocalPendingChange[]) => {
      const bundle = await requirePurchaseBundle(purchaseId, pendingChanges);
      if (isArchivedPurchase(bundle.purchase)) return { commands: [], result: undefined };
      assertArchivable(bundle, offsetSupplierBalance);
      const purchase = archivedPurchase(bundle.purchase, archiveReason, writer);
      const baseUpdatedAt = bundle.purchase.updatedAt;
      const command = offsetSupplierBalance
        ? ({
            type: 'purchase.archive-duplicate',
            payload: { purchase, offsetCorrections: offsetsOf(bundle, purchase.updatedAt, writer) },
            baseUpdatedAt,
          } as const)
        : ({
            type: 'purchase.archive',
            payload: { purchase, supplierBalanceTreatment: 'preserve' },
            baseUpdatedAt,
          } as const);
      // The server archives nothing that lies in a cargo, even when nobody waits for it any more.
      const emptied = hasCargoAllocation(bundle) ? await emptyCargoesOf(bundle, pendingChanges) : [];
      return { commands: [...emptied, command], result: undefined };
    },
  });
}

function assertArchivable(bundle: PurchaseBundle, offsets: boolean): void {
  if (isTravelling(bundle)) {
    throw refusal('archive.cargoFirst');
  }
  if (offsets && hasActiveStockEffect(bundle)) {
    throw refusal('archive.stockFirst');
  }
}

function archivedPurchase(stored: Purchase, archiveReason: string, { session, user }: Writer): Purchase {
  if (session && !user?.id) throw new Error('Не удалось определить пользователя, который архивирует закуп.');
  const archivedAt = nextActionTimestamp('Purchase timestamp', stored.updatedAt);
  return purchaseSchema.parse({
    ...stored,
    archivedAt,
    archivedByUserId: user?.id ?? null,
    archiveReason,
    updatedAt: archivedAt,
  });
}

function offsetsOf(
  bundle: PurchaseBundle,
  createdAt: number,
  { businessId }: Writer,
): ProcurementCorrection[] {
  return purchaseLineContributions(bundle)
    .filter(({ amountLocal }) => amountLocal !== 0)
    .map(({ purchaseLineId, amountLocal }) =>
      procurementCorrectionSchema.parse({
        id: generateUuid(),
        businessId: bundle.purchase.businessId ?? businessId,
        purchaseId: bundle.purchase.id,
        purchaseLineId,
        kind: 'manual',
        dayKey: toDayKey(Date.now()),
        quantityDeltaPieces: 0,
        amountLocalDelta: subtractSafeIntegers(0, amountLocal),
        locationId: null,
        variantId: null,
        stockLotId: null,
        note: ownNotes.archivedPurchase,
        createdAt,
      }),
    );
}
