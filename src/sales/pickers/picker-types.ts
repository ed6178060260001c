import type { ComponentType } from 'react';
import type { ColorOption, VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { SaleType } from '../../domain/records/sales';
import type { CustomerSheetMode } from '../screen/use-sale-page-sheet-state';
import type { CustomerPickerRow } from '../view-model/view-model-types';

export interface CustomerCreateForm {
  name: string;
  phone: string;
  shopName: string;
  photo: Blob | null;
}

export const emptyCustomerCreateForm: CustomerCreateForm = { name: '', phone: '', shopName: '', photo: null };

export interface CustomerPhotoFieldProps {
  photo: Blob | null;
  disabled: boolean;
  onChange: (photo: Blob | null) => void;
}

export interface CustomerPickerSheetProps {
  mode: CustomerSheetMode;
  query: string;
  rows: readonly CustomerPickerRow[];
  isReady: boolean;
  selectedCustomerId: string | null;
  canViewCustomerBalances: boolean;
  createForm: CustomerCreateForm;
  isSaving: boolean;
  /** Photos are kept on the server: without one there is no field for them. */
  PhotoField?: ComponentType<CustomerPhotoFieldProps> | null;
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
