import type { ColorOption, VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { CustomerPickerRow } from '../../customers/balances/customer-picker-rows';
import type { SaleType } from '../../domain/records/sales';
import type { CustomerSheetMode } from '../screen/use-sale-page-sheet-state';

export interface CustomerCreateForm {
  name: string;
  phone: string;
  shopName: string;
  photo: Blob | null;
}

export const emptyCustomerCreateForm: CustomerCreateForm = { name: '', phone: '', shopName: '', photo: null };

export interface CustomerPickerSheetProps {
  mode: CustomerSheetMode;
  query: string;
  rows: readonly CustomerPickerRow[];
  isReady: boolean;
  selectedCustomerId: string | null;
  canViewCustomerBalances: boolean;
  createForm: CustomerCreateForm;
  isSaving: boolean;
  errorMessage: string | null;
  onClose: () => void;
  onQueryChange: (query: string) => void;
  /** Done when the screen has handled the choice, whether it succeeded or not. */
  onSelect: (customerId: string) => Promise<void>;
  onStartCreate: (initialName?: string) => void;
  onCancelCreate: () => void;
  onCreateFormChange: (form: CustomerCreateForm) => void;
  onCreateSubmit: () => void;
}

/** The goods of one line: the same variant in another colour is something else. */
export type VariantSelection = Pick<ColorOption, 'variantId' | 'colorNote'>;

export type VariantPickerErrorKind = 'add-failed';

export interface VariantPickerSheetProps {
  saleType: SaleType;
  variantQuery: string;
  rows: readonly VariantPickerRow[];
  isReady: boolean;
  isAddingVariant: boolean;
  canViewCosts: boolean;
  canManageProducts: boolean;
  errorKind: VariantPickerErrorKind | null;
  onVariantQueryChange: (query: string) => void;
  onAddVariant: (selection: VariantSelection) => void;
  onClose: () => void;
}

export interface DuplicateVariantSheetProps {
  onChoose: (forceNewLine: boolean) => void;
  onClose: () => void;
}

export type PackEntryErrorKind = 'invalid-quantity' | 'pack-save-failed' | 'draft-add-failed';

export interface PackEntrySheetProps {
  operationKind: 'sale' | 'return';
  value: string;
  errorKind: PackEntryErrorKind | null;
  /** The pack size is stored already; only the goods are still to be added. */
  isPackPersisted: boolean;
  isSaving: boolean;
  onValueChange: (value: string) => void;
  onSubmit: () => void;
  onClose: () => void;
}
