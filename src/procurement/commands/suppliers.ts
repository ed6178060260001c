import { type FormInput, mergeTypedValues } from '../../domain/form-changes';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText, normalizeSearchText } from '../../domain/records/names';
import { type Supplier, type SupplierRegion, supplierSchema } from '../../domain/records/procurement';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { nextActionTimestamp } from '../rules/moments';
import { refusal } from '../rules/refusal-texts';
import { requireProcurementOwner } from './procurement-owner';

interface SupplierForm {
  name: string;
  region: SupplierRegion;
  note: string | null;
}

/** What a form over the supplier opens with. */
export function supplierFieldsOf({ name, region, note }: Supplier) {
  return { name, region, note: note ?? '' };
}

/** Without `supplierId` a new supplier. */
export type SupplierSaveInput = FormInput<SupplierForm> & { supplierId?: string };

export async function saveSupplier({
  supplierId = generateUuid(),
  opened,
  ...typed
}: SupplierSaveInput): Promise<string> {
  const { session, businessId } = await requireProcurementOwner();
  return writeChange(session, async (pendingChanges) => {
    const [existing] = await loadRecordsWhere('suppliers', 'id', [supplierId], pendingChanges);
    const form = mergeTypedValues({ typed, opened, stored: existing && supplierFieldsOf(existing) });
    if (existing && form.region !== existing.region) {
      const links = [
        ...(await loadRecordsWhere('purchases', 'supplierId', [supplierId], pendingChanges)),
        ...(await loadRecordsWhere('supplierPayments', 'supplierId', [supplierId], pendingChanges)),
      ];
      if (links.length > 0) {
        throw refusal('supplier.regionLocked');
      }
    }
    const now = nextActionTimestamp('Supplier timestamp', existing?.updatedAt);
    const supplier = supplierSchema.parse({
      isActive: true,
      createdAt: now,
      ...existing,
      ...form,
      id: supplierId,
      businessId,
      searchText: normalizeSearchText(form.name),
      // He is paid in the money of his region.
      currency: form.region === 'china' ? 'CNY' : 'KGS',
      note: normalizeOptionalText(form.note),
      updatedAt: now,
    });
    return {
      commands: [
        { type: 'supplier.upsert', payload: { supplier }, baseUpdatedAt: existing?.updatedAt ?? null },
      ],
      result: supplierId,
    };
  });
}
