/** Counted in UTF-16 code units, as text inputs count them. */
export const textLengthLimits = {
  paymentMethodLabel: 40,
  numeric: 32,
  short: 80,
  name: 120,
  email: 160,
  text: 240,
  searchQuery: 240,
  passwordCharacters: 72,
} as const;

export const productTextLimits = {
  modelName: textLengthLimits.name,
  category: textLengthLimits.short,
  color: textLengthLimits.short,
  sizeRangeText: textLengthLimits.text,
  notes: textLengthLimits.text,
  tag: textLengthLimits.short,
} as const;

export const customerTextLimits = {
  name: textLengthLimits.name,
  shopName: textLengthLimits.text,
  phone: textLengthLimits.text,
} as const;

export const procurementTextLimits = {
  supplierName: textLengthLimits.name,
  productModelName: textLengthLimits.name,
  category: textLengthLimits.short,
  color: textLengthLimits.short,
  sizeRangeText: textLengthLimits.text,
  note: textLengthLimits.text,
} as const;

/** Stored search texts are never cut: 512 colours of 80 characters have to fit. */
export const searchTextMaxLength = 64 * 1024;

const settlementRecords = 500;

export const collectionSizeLimits = {
  productColors: 512,
  productTags: 64,
  productVariants: 512,
  productMergeDrafts: 500,
  productMergeStockRows: 2_000,
  legacyProductMergeHistoryRows: 10_000,
  saleLines: 300,
  accountingAllocations: 2_000,
  accountingLots: 2_000,
  accountingMovements: 2_000,
  payments: 500,
  transferMovements: 600,
  transferDraftMovements: 1_200,
  procurementChanges: 500,
  mapLevels: 100,
  warehouseVariantsPerCell: 512,
  warehousePlacements: 10_000,
  settlementRecords,
  settlementVoidRecords: 3 * settlementRecords + 1,
} as const;
