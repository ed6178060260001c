// Edits of a customer or product that has changed since: somebody else has edited it, or it was refused and entered anew.
import { mergeTypedRows, mergeTypedValues } from '../form-changes';
import { buildCustomerSearchText } from '../records/customer-search-text';
import { buildProductSearchText, buildVariantSearchText, normalizeSearchText } from '../records/names';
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

export interface ChangedRow {
  /** As the edit had found it. */
  opened: EditedRow;
  stored: EditedRow;
  /** By the edits that go out before this one as well. */
  changedAt: number;
}

/** Nobody has asked yet what a new product is like, so it lacks these members. */
const untagged = { seasons: [], garmentType: null, sizeRuns: [], tags: [] };

/**
 * The same edit over the records as they are now: it only changes what it had changed. Where somebody else has changed
 * the same, the edit stays; but what was typed when a record was entered anew is newer than the edit.
 */
export function renewEdit(
  { type, payload }: RecordEdit,
  rows: ReadonlyMap<string, ChangedRow>,
  isReentered: boolean,
): TypedCommandPayload & { baseUpdatedAt: number | null } {
  function renew<Row extends EditedRow>(edited: Row): Row {
    const row = rows.get(edited.id);
    if (!row) return edited;
    const opened = { ...untagged, ...(row.opened as Row) };
    const [older, newer] = isReentered ? [edited, row.stored] : [row.stored as Row, edited];
    const states = { typed: { ...older, ...newer }, opened, stored: { ...newer, ...older } };
    // A time of its own: what was made over the edit as it was, and can't be made anew, must not count as made over this.
    const isChanged = edited.updatedAt !== opened.updatedAt;
    const updatedAt = isChanged ? Math.max(edited.updatedAt, row.changedAt) + 1 : row.changedAt;
    return { ...mergeTypedValues(states), updatedAt };
  }
  function renewProduct(edited: Product): Product {
    const { opened, stored } = (rows.get(edited.id) ?? {}) as Partial<Record<keyof ChangedRow, Product>>;
    const states = { typed: edited.colors, opened: opened?.colors, stored: stored?.colors };
    return withSearchText({ ...renew(edited), colors: mergeTypedRows(states, normalizeSearchText) });
  }
  const baseOf = ({ id }: EditedRow) => ({ baseUpdatedAt: rows.get(id)?.changedAt ?? null });

  switch (type) {
    case 'customer.upsert': {
      const customer = renew(payload.customer);
      const searchText = buildCustomerSearchText(customer);
      return { type, payload: { customer: { ...customer, searchText } }, ...baseOf(customer) };
    }
    case 'product.upsert': {
      const product = renewProduct(payload.product);
      return { type, payload: { product }, ...baseOf(product) };
    }
    case 'product.save': {
      const product = renewProduct(payload.product);
      const { baseVariantUpdatedAts: opened } = payload;
      // A colour that was left out when the product was entered anew stays out.
      const variants = payload.variants.filter(({ id }) => rows.has(id) || !(id in opened));
      const known = variants.flatMap(({ id }) => {
        const row = rows.get(id);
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
