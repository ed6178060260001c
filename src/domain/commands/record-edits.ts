// Edits of a customer or product that has changed since: somebody else has edited it, or it was refused and entered anew.
import { type KnownStates, mergeTypedRows, mergeTypedValues } from '../form-changes';
import { buildCustomerSearchText } from '../records/customer-search-text';
import { buildProductSearchText, buildVariantSearchText, normalizeSearchText } from '../records/names';
import { mergeAttributes, withProposals } from '../records/product-attributes';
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

export interface ChangedRow<Row extends EditedRow = EditedRow> {
  /** As the edit had found it. */
  opened: Row;
  /** As it was entered anew since, if it was. */
  reentered?: Row | undefined;
  /** As it is now, with the edits that go out before this one. */
  stored: Row;
}

/**
 * The same edit over the records as they are now: it only changes what it had changed. Where somebody else has changed
 * the same, the edit stays; but what was typed when a record was entered anew is newer than the edit.
 */
export function renewEdit(
  { type, payload }: RecordEdit,
  rows: ReadonlyMap<string, ChangedRow>,
): TypedCommandPayload & { baseUpdatedAt: number | null } {
  function renew<Row extends EditedRow>(
    edited: Row,
    merge: (states: KnownStates<Row>) => Row = mergeMembers,
  ): Row {
    const row = rows.get(edited.id) as ChangedRow<Row> | undefined;
    if (!row) return edited;
    const { opened, reentered, stored } = row;
    const merged = reentered
      ? merge({ typed: merge({ typed: reentered, opened, stored: edited }), opened: reentered, stored })
      : merge({ typed: edited, opened, stored });
    // A time of its own: what was made over the edit as it was, and can't be made anew, must not count as made over this.
    const isChanged = edited.updatedAt !== opened.updatedAt;
    const updatedAt = isChanged ? Math.max(edited.updatedAt, stored.updatedAt) + 1 : stored.updatedAt;
    return { ...merged, updatedAt };
  }
  const renewProduct = (edited: Product) => withSearchText(renew(edited, mergeProduct));
  const baseOf = ({ id }: EditedRow) => ({ baseUpdatedAt: rows.get(id)?.stored.updatedAt ?? null });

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
        return row ? [[id, row.stored.updatedAt] as const] : [];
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

/** Older records lack some members. */
function mergeMembers<Row extends object>({ typed, opened, stored }: KnownStates<Row>): Row {
  return mergeTypedValues({ typed: { ...stored, ...typed }, opened, stored: { ...typed, ...stored } });
}

function mergeProduct(states: KnownStates<Product>): Product {
  const { typed, opened, stored } = states;
  const colors = { typed: typed.colors, opened: opened.colors, stored: stored.colors };
  return {
    ...mergeMembers(states),
    ...mergeAttributes({ typed, opened, stored: withProposals(stored, opened) }),
    colors: mergeTypedRows(colors, normalizeSearchText),
  };
}

function withSearchText(product: Product): Product {
  const { modelName, category, colors } = product;
  return { ...product, searchText: buildProductSearchText(modelName, category, colors) };
}

function named(variant: ProductVariant, { modelName, category }: Product): ProductVariant {
  const { color, sizeRangeText } = variant;
  return { ...variant, searchText: buildVariantSearchText(modelName, color, sizeRangeText, category) };
}
