// How many pieces of an ordered line have come, are missing, or are still on the road. Every function picks the records of
// its line by itself.

import { listsBy } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { addSafeIntegers, subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount, sumMoneyAmounts, sumSignedMoneyAmounts } from '../../domain/format/money';
import type {
  ProcurementCargoItem,
  ProcurementCorrection,
  PurchaseLine,
  PurchaseReceipt,
  PurchaseShortage,
} from '../../domain/records/procurement';
import { isNotVoided } from '../../store/record-lists';

/** What became of the lines; also those of other purchases. */
export interface LineHistory {
  receipts: readonly PurchaseReceipt[];
  shortages: readonly PurchaseShortage[];
  corrections?: readonly ProcurementCorrection[];
}

interface HistoryRow {
  purchaseId: string;
  purchaseLineId: string;
}

export const lineIdOf = ({ purchaseLineId }: Pick<HistoryRow, 'purchaseLineId'>) => purchaseLineId;

/** For the history of one line, purchase or supplier after another: the books are gone through once. */
export function historyBy<Key>(
  keyOf: (row: HistoryRow) => Key,
  { receipts, shortages, corrections = [] }: LineHistory,
): (key: Key) => Required<LineHistory> {
  const receiptsOf = listsBy(receipts, keyOf);
  const shortagesOf = listsBy(shortages, keyOf);
  const correctionsOf = listsBy(corrections, keyOf);
  return (key) => ({
    receipts: receiptsOf(key),
    shortages: shortagesOf(key),
    corrections: correctionsOf(key),
  });
}

const ofLine =
  (lineId: string) =>
  ({ purchaseLineId }: { purchaseLineId: string }) =>
    purchaseLineId === lineId;

type ReceiptPlace = Pick<PurchaseReceipt, 'id' | 'receivedAt' | 'createdAt'>;

export function compareReceiptOrder(a: ReceiptPlace, b: ReceiptPlace): number {
  return a.receivedAt - b.receivedAt || a.createdAt - b.createdAt || compareTexts(a.id, b.id);
}

export function lineReceivedQuantity({
  purchaseLineId,
  receipts,
  corrections = [],
}: {
  purchaseLineId: string;
} & Pick<LineHistory, 'receipts' | 'corrections'>): number {
  const isOfLine = ofLine(purchaseLineId);
  return addSafeIntegers(
    sumSafeIntegers(
      receipts
        .filter((receipt) => isOfLine(receipt) && isNotVoided(receipt))
        .map((r) => r.receivedQuantityPieces),
      'Received purchase quantity',
    ),
    sumSafeIntegers(
      corrections.filter(isOfLine).map((correction) => correction.quantityDeltaPieces),
      'Purchase correction quantity',
    ),
    'Corrected received purchase quantity',
  );
}

/** Goods that came into the wrong product and were taken back: no piece stands on the line's product any more. */
export function hasOnlyVoidReceipts({
  purchaseLineId,
  receipts,
  corrections = [],
}: Parameters<typeof lineReceivedQuantity>[0]): boolean {
  const isOfLine = ofLine(purchaseLineId);
  const own = receipts.filter(isOfLine);
  return (
    own.length > 0 &&
    !own.some(isNotVoided) &&
    !corrections.some((correction) => isOfLine(correction) && correction.quantityDeltaPieces !== 0)
  );
}

export function lineShortageQuantity({
  purchaseLineId,
  shortages,
}: {
  purchaseLineId: string;
  shortages: readonly PurchaseShortage[];
}): number {
  const isOfLine = ofLine(purchaseLineId);
  return sumSafeIntegers(
    shortages.filter((shortage) => isOfLine(shortage) && isNotVoided(shortage)).map((s) => s.quantityPieces),
    'Purchase shortage quantity',
  );
}

/** What was put into cargoes and has not been received out of them. */
export function lineCargoReservedQuantity({
  purchaseLineId,
  cargoItems,
}: {
  purchaseLineId: string;
  cargoItems: readonly ProcurementCargoItem[];
}): number {
  return sumSafeIntegers(
    cargoItems.filter(ofLine(purchaseLineId)).map((item) => item.allocatedQuantityPieces),
    'Reserved cargo quantity',
  );
}

export function cargoItemReceivedQuantity({
  cargoItemId,
  receipts,
}: {
  cargoItemId: string;
  receipts: readonly PurchaseReceipt[];
}): number {
  return sumSafeIntegers(
    receipts
      .filter((r) => r.cargoItemId === cargoItemId && isNotVoided(r))
      .map((r) => r.receivedQuantityPieces),
    'Received cargo quantity',
  );
}

/** What was put into the cargo: what it still carries and what has come from it. */
export function cargoItemQuantity(
  { id: cargoItemId, allocatedQuantityPieces }: ProcurementCargoItem,
  receipts: readonly PurchaseReceipt[],
): number {
  return addSafeIntegers(
    allocatedQuantityPieces,
    cargoItemReceivedQuantity({ cargoItemId, receipts }),
    'Cargo item quantity',
  );
}

/** What the order still waits for; below 0 when more came than was ordered. */
export function lineOpenQuantity({ line, ...history }: LineHistory & { line: PurchaseLine }): number {
  const label = 'Remaining purchase quantity';
  const ofThisLine = { purchaseLineId: line.id, ...history };
  const notReceived = subtractSafeIntegers(
    line.orderedQuantityPieces,
    lineReceivedQuantity(ofThisLine),
    label,
  );
  return subtractSafeIntegers(notReceived, lineShortageQuantity(ofThisLine), label);
}

/**
 * What still travels in cargo. A correction may have brought pieces that a cargo still holds in the books: what the order
 * no longer waits for could never be received out of it.
 */
export function lineTravellingQuantity({
  cargoItems,
  ...line
}: LineHistory & { line: PurchaseLine; cargoItems: readonly ProcurementCargoItem[] }): number {
  const reserved = lineCargoReservedQuantity({ purchaseLineId: line.line.id, cargoItems });
  return Math.min(reserved, Math.max(lineOpenQuantity(line), 0));
}

/** What can still be put into a cargo, come without one, or be declared missing. */
export function lineUnassignedQuantity({
  cargoItems,
  ...line
}: LineHistory & { line: PurchaseLine; cargoItems: readonly ProcurementCargoItem[] }): number {
  const reserved = lineCargoReservedQuantity({ purchaseLineId: line.line.id, cargoItems });
  return Math.max(0, subtractSafeIntegers(lineOpenQuantity(line), reserved, 'Unassigned purchase quantity'));
}

/** How much of the receipt the order had waited for; the rest came on top and was never in the cargo. */
export function receiptCountedQuantity({
  line,
  receipt,
  receipts,
  shortages,
  corrections = [],
}: LineHistory & { line: PurchaseLine; receipt: PurchaseReceipt }): number {
  const label = 'Remaining ordered receipt quantity';
  const corrected = sumSafeIntegers(
    corrections.filter(ofLine(line.id)).map((correction) => correction.quantityDeltaPieces),
    'Receipt line correction quantity',
  );
  const short = lineShortageQuantity({ purchaseLineId: line.id, shortages });
  let room = subtractSafeIntegers(
    subtractSafeIntegers(line.orderedQuantityPieces, corrected, label),
    short,
    label,
  );
  for (const { id, receivedQuantityPieces } of activeReceiptsInOrder(line, receipts)) {
    const counted = Math.min(receivedQuantityPieces, Math.max(room, 0));
    if (id === receipt.id) return counted;
    room -= counted;
  }
  return 0;
}

export function activeReceiptsInOrder(
  { id }: Pick<PurchaseLine, 'id'>,
  receipts: readonly PurchaseReceipt[],
): PurchaseReceipt[] {
  const isOfLine = ofLine(id);
  return receipts.filter((r) => isOfLine(r) && isNotVoided(r)).sort(compareReceiptOrder);
}

export interface LineOverReceipt {
  amountLocal: number;
  latestReceipt: PurchaseReceipt | null;
}

export function lineOverReceipt(
  line: PurchaseLine,
  receipts: readonly PurchaseReceipt[],
  shortages: readonly PurchaseShortage[],
): LineOverReceipt {
  const inOrder = activeReceiptsInOrder(line, receipts);
  const awaited = subtractSafeIntegers(
    line.orderedQuantityPieces,
    lineShortageQuantity({ purchaseLineId: line.id, shortages }),
    'Remaining ordered quantity',
  );
  return { amountLocal: amountBeyond(awaited, inOrder), latestReceipt: inOrder.at(-1) ?? null };
}

/** What all pieces cost that came after the first so many. */
function amountBeyond(pieces: number, inOrder: readonly PurchaseReceipt[]): number {
  let rest = Math.max(0, pieces);
  const amounts = inOrder.map(({ receivedQuantityPieces, actualUnitPriceLocal }) => {
    const consumed = Math.min(receivedQuantityPieces, rest);
    rest -= consumed;
    return multiplyMoneyAmount(actualUnitPriceLocal, receivedQuantityPieces - consumed);
  });
  return sumMoneyAmounts(amounts);
}

/**
 * What a correction of pieces has to add to the supplier's account. That counts receipts as they were booked, so pieces
 * taken back stay in it when they are then missing, and count twice when they come again. They are those that came last, at
 * their actual price. Found pieces are in it only as far as the order still waits for them.
 */
export function amountOfCorrectedPieces({
  line,
  receipts,
  shortages,
  corrections,
  quantityDeltaPieces,
}: Required<LineHistory> & { line: PurchaseLine; quantityDeltaPieces: number }): number {
  const { id: purchaseLineId, orderedQuantityPieces, orderedUnitPriceLocal } = line;
  const inOrder = activeReceiptsInOrder(line, receipts);
  const latestPrice = inOrder.at(-1)?.actualUnitPriceLocal ?? orderedUnitPriceLocal;
  const missing = lineShortageQuantity({ purchaseLineId, shortages });
  const counted = Math.max(
    lineReceivedQuantity({ purchaseLineId, receipts }),
    orderedQuantityPieces - missing,
  );
  /** What all corrections together have to add when so many pieces are there. */
  const amountFor = (pieces: number) => {
    const found = Math.max(0, pieces - counted);
    const writtenOff = Math.min(found, missing);
    const amountFound = writtenOff * orderedUnitPriceLocal + (found - writtenOff) * latestPrice;
    return amountFound - amountBeyond(pieces, inOrder);
  };

  const received = lineReceivedQuantity({ purchaseLineId, receipts, corrections });
  const wanted = amountFor(received + quantityDeltaPieces);
  const ofPieces = wanted - amountFor(received);
  const lacking = wanted - amountOfCorrections(line, corrections);
  // The one in the middle: what was corrected without its sum is also set back without one.
  const [, amount = 0] = [0, ofPieces, lacking].sort((a, b) => a - b);
  // Far too many pieces, as while a finger lies on a key, are refused when they are saved.
  return Number.isSafeInteger(amount) ? amount : 0;
}

/**
 * What a receipt at another price than ordered leaves to a correction: the supplier's account keeps what was ordered at the
 * price of the order. What was entered so for a receipt that is void by now stands there still, and is set off.
 */
export function amountOfOtherPrice({
  line,
  receipts,
  shortages,
  corrections,
  received,
}: Required<LineHistory> & {
  line: PurchaseLine;
  received: Pick<PurchaseReceipt, 'receivedQuantityPieces' | 'actualUnitPriceLocal'>;
}): number {
  // The account knows no corrected pieces.
  const booked = { line, receipts: receipts.filter(ofLine(line.id)), shortages };
  const amountOf = ({ actualUnitPriceLocal, receivedQuantityPieces }: typeof received, awaited: number) =>
    (actualUnitPriceLocal - line.orderedUnitPriceLocal) * Math.min(receivedQuantityPieces, awaited);
  const ofStanding = activeReceiptsInOrder(line, booked.receipts).map((receipt) =>
    amountOf(receipt, receiptCountedQuantity({ ...booked, receipt })),
  );
  const ofVoid = booked.receipts
    .filter((receipt) => !isNotVoided(receipt))
    .map((receipt) => amountOf(receipt, line.orderedQuantityPieces));
  const entered = corrections
    .filter(ofLine(line.id))
    .map(({ quantityDeltaPieces, amountLocalDelta }) => (quantityDeltaPieces === 0 ? amountLocalDelta : 0));
  // No more than the void ones can have left: where there is none, a discount that was agreed stays what it is.
  const most = sumSignedMoneyAmounts(ofVoid.filter((amount) => amount > 0));
  const least = sumSignedMoneyAmounts(ofVoid.filter((amount) => amount < 0));
  const rest = sumSignedMoneyAmounts(entered) - sumSignedMoneyAmounts(ofStanding);
  const amount =
    amountOf(received, Math.max(lineOpenQuantity(booked), 0)) - Math.min(most, Math.max(least, rest));
  // Far too many pieces, as while a finger lies on a key, are refused when they are saved.
  return Number.isSafeInteger(amount) ? amount : 0;
}

function amountOfCorrections({ id }: PurchaseLine, corrections: readonly ProcurementCorrection[]): number {
  const ofPieces = corrections.filter(
    ({ purchaseLineId, quantityDeltaPieces }) => purchaseLineId === id && quantityDeltaPieces !== 0,
  );
  return sumSignedMoneyAmounts(ofPieces.map(({ amountLocalDelta }) => amountLocalDelta));
}
