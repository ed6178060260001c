import type { PurchaseDetailLineRow, PurchaseDetailView } from './purchase-detail';

export type PurchaseConfirmTarget =
  | { kind: 'purchase' }
  | { kind: 'line'; lineId: string }
  | { kind: 'shortage'; shortageId: string }
  | { kind: 'receipt'; receiptId: string };

/** What can rise over the page of a purchase. */
export type PurchaseSheet =
  | { name: 'edit' }
  | { name: 'arrival' }
  | { name: 'archive' }
  | { name: 'correction'; lineId: string }
  | { name: 'receipt'; receiptId: string }
  | { name: 'confirm'; target: PurchaseConfirmTarget };

/** What every part of the page is drawn from. */
export interface PurchasePartProps {
  view: PurchaseDetailView;
  onOpen: (sheet: PurchaseSheet) => void;
}

export interface PurchaseLinePartProps extends PurchasePartProps {
  row: PurchaseDetailLineRow;
}
