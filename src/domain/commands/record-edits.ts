// Edits of a customer or product that was new, was refused, and has been entered anew since.
import { mergeTypedValues } from '../form-changes';
import { buildCustomerSearchText } from '../records/customer-search-text';
import { buildProductSearchText, buildVariantSearchText } from '../records/names';
import type { Product, ProductVariant } from '../records/products';
import type { CommandType, TypedCommandPayload } from './command-payloads';
import type { SyncCommand } from './wire';

const recordEditTypes = [
  'customer.upsert',
  'product.upsert',
  'product.save',
  'sku.upsert',
  'sku.setActive',
] as const satisfies readonly CommandType[];
export type RecordEdit = Extract<SyncCommand, { type: (typeof recordEditTypes)[number] }>;

export function isRecordEdit(command: SyncCommand): command is RecordEdit {
  const types: readonly CommandType[] = recordEditTypes;
  return types.includes(command.type) && (command.baseUpdatedAt ?? null) !== null;
}

export interface EditedRow {
  id: string;
  updatedAt: number;
}

export interface ReenteredRow {
  /** As the edit had found it. */
  opened: EditedRow;
  stored: EditedRow;
  /** By the edits that go out before this one as well. */
  changedAt: number;
}

/** The same edit over the records as they are now. What was typed when they were entered anew is newer, and stays. */
export function renewEdit(
  { type, payload }: RecordEdit,
  reentered: ReadonlyMap<string, ReenteredRow>,
): TypedCommandPayload & { baseUpdatedAt: number | null } {
  function renew<Row extends EditedRow>(edited: Row): Row {
    const row = reentered.get(edited.id);
    if (!row) return edited;
    const opened = row.opened as Row;
    // Nobody has asked yet what a new product is like, so it lacks these members.
    const typed = { ...edited, ...row.stored };
    const updatedAt = Math.max(edited.updatedAt, row.changedAt + 1);
    return { ...mergeTypedValues({ typed, opened, stored: edited }), updatedAt };
  }
  const baseOf = ({ id }: EditedRow) => ({ baseUpdatedAt: reentered.get(id)?.changedAt ?? null });

  switch (type) {
    case 'customer.upsert': {
      const customer = renew(payload.customer);
      const searchText = buildCustomerSearchText(customer);
      return { type, payload: { customer: { ...customer, searchText } }, ...baseOf(customer) };
    }
    case 'product.upsert': {
      const product = withSearchText(renew(payload.product));
      return { type, payload: { product }, ...baseOf(product) };
    }
    case 'product.save': {
      const product = withSearchText(renew(payload.product));
      const { baseVariantUpdatedAts: opened } = payload;
      // A colour that was left out when the product was entered anew stays out.
      const variants = payload.variants.filter(({ id }) => reentered.has(id) || !(id in opened));
      const known = variants.flatMap(({ id }) => {
        const row = reentered.get(id);
        return row ? [[id, row.changedAt] as const] : [];
      });
      return {
        type,
        payload: {
          product,
          variants: variants.map((variant) => named(renew(variant), product)),
          baseVariantUpdatedAts: Object.fromEntries(known),
        },
        ...baseOf(product),
      };
    }
    case 'sku.upsert':
    case 'sku.setActive': {
      const variant = renew(payload.variant);
      return { type, payload: { variant }, ...baseOf(variant) };
    }
  }
}

function withSearchText(product: Product): Product {
  const { modelName, category, colors } = product;
  return { ...product, searchText: buildProductSearchText(modelName, category, colors) };
}

function named(variant: ProductVariant, { modelName, category }: Product): ProductVariant {
  const { color, sizeRangeText } = variant;
  return { ...variant, searchText: buildVariantSearchText(modelName, color, sizeRangeText, category) };
}
