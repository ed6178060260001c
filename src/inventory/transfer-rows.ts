/** A variant that can be moved, with what lies where. */
export interface TransferRow {
  productId: string;
  variantId: string;
  productLabel: string;
  variantLabel: string;
  piecesPerPack: number | null;
  category: string | null;
  searchText: string;
  totalOnHand: number;
  /** Every place that is shown, also those without a piece. */
  onHandByLocationId: Readonly<Record<string, number>>;
}

/** Names a line of a transfer list whose goods have all gone since. */
export type TransferLineLabel = Pick<
  TransferRow,
  'variantId' | 'productLabel' | 'variantLabel' | 'piecesPerPack'
>;
