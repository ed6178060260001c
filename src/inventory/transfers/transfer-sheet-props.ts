import type { StockOverviewStore } from '../../domain/records/projections';
import type { BusinessStaffProfile } from '../../domain/records/staff';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import type { TransferLineLabel, TransferRow } from '../transfer-rows';
import type { TransferSheetInputs } from './transfer-sheet-inputs';

export interface TransferDraftSheetProps
  extends Pick<
    TransferSheetInputs,
    'drafts' | 'historyDrafts' | 'historyLocations' | 'locationOptions' | 'defaultToLocationId'
  > {
  /** Lists whose last lines the server did not take. */
  refusedDrafts: readonly TransferDraft[];
  /** Only for an owner, who sees the lists of all stores. */
  historyStores: readonly Pick<StockOverviewStore, 'id' | 'name'>[] | null;
  historyStaffProfiles: readonly BusinessStaffProfile[];
  rows: readonly TransferRow[];
  lineLabels: readonly TransferLineLabel[];
  storeSelectionRequired: boolean;
  currentStoreLabel: string | null;
  onConfirmCurrentStore: () => Promise<void>;
  canManageProductPack: boolean;
  canEditMapCells: boolean;
  /** Null for an owner. */
  sellerStoreLocationId: string | null;
  onClose: () => void;
}
