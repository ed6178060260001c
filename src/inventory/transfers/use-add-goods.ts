// What is being looked for and typed while goods are put on the list.
import { useMemo, useState } from 'react';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { setVariantPiecesPerPack } from '../variant-settings';
import {
  allowedTransferDestinations,
  buildTransferCandidates,
  findTransferCandidates,
  prepareTransferRows,
  type TransferCandidate,
} from './candidates';
import { nothingTyped, type TypedGoods } from './goods-entry';
import { addToTransferDraft, setTransferDraftDestination, setTransferDraftQuantity } from './transfer-form';
import { effectivePackSize, formatPieces } from './transfer-quantities';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';
import type { TransferSheet } from './use-transfer-sheet';

const transferCandidatePageSize = 30;

interface AddState {
  query: string;
  limit: number;
  hidesAdded: boolean;
  openVariantId: string | null;
  typed: Readonly<Record<string, TypedGoods>>;
  /** Half-typed goods stand first, from the next search on: nothing moves under the thumb. */
  firstVariantIds: readonly string[];
  sourceIds: Readonly<Record<string, string>>;
  savingPackOf: string | null;
  justAdded: { product: string; quantity: number } | null;
}

const startState: AddState = {
  query: '',
  limit: transferCandidatePageSize,
  hidesAdded: false,
  openVariantId: null,
  typed: {},
  firstVariantIds: [],
  sourceIds: {},
  savingPackOf: null,
  justAdded: null,
};

export type AddGoods = ReturnType<typeof useAddGoods>;

export function useAddGoods(props: TransferDraftSheetProps, sheet: TransferSheet) {
  const { rows, locationOptions, sellerStoreLocationId, canManageProductPack } = props;
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { form, editor } = sheet;
  const [stateOfList, setStateOfList] = useState({ listId: form.id, state: startState });
  const state = stateOfList.listId === form.id ? stateOfList.state : startState;
  const change = (changes: Partial<AddState>) =>
    setStateOfList((last) => ({
      listId: form.id,
      state: { ...(last.listId === form.id ? last.state : startState), ...changes },
    }));

  const preparedRows = useMemo(() => prepareTransferRows(rows, locale), [rows, locale]);
  const { lines, toLocationId } = form;
  const candidates = useMemo(
    () =>
      buildTransferCandidates(
        { lines, toLocationId },
        { preparedRows, locationOptions, sellerStoreLocationId },
      ),
    [lines, toLocationId, preparedRows, locationOptions, sellerStoreLocationId],
  );
  const found = findTransferCandidates(candidates, state.query);
  const added = found.filter(({ plannedQuantity }) => plannedQuantity > 0);
  const shown = state.hidesAdded ? found.filter(({ plannedQuantity }) => plannedQuantity === 0) : found;
  const isFirst = ({ variantId }: TransferCandidate) => state.firstVariantIds.includes(variantId);
  const ordered = [...shown.filter(isFirst), ...shown.filter((candidate) => !isFirst(candidate))];
  const destinations = allowedTransferDestinations(form, { locationOptions, sellerStoreLocationId });
  const { justAdded } = state;

  async function savePackSize({ variantId, piecesPerPack }: TransferCandidate, packSize: number | null) {
    if (!canManageProductPack || packSize === null || effectivePackSize(piecesPerPack) !== null) return;
    change({ savingPackOf: variantId });
    try {
      await setVariantPiecesPerPack(variantId, packSize);
    } catch (failure) {
      const fallback = t('mobileProducts.transferDraft.error.packSave');
      sheet.fail(localizedValidationMessage(failure, locale, fallback));
    }
    // By then another list may be open, with what was typed there.
    setStateOfList((last) =>
      last.listId === form.id ? { ...last, state: { ...last.state, savingPackOf: null } } : last,
    );
  }

  return {
    ...state,
    candidates: ordered.slice(0, state.limit),
    hiddenCount: Math.max(ordered.length - state.limit, 0),
    addedCount: added.length,
    remainingCount: found.length - added.length,
    destinations,
    canAdd: destinations.some(({ id }) => id === toLocationId),
    canManageProductPack,
    justAddedText:
      justAdded &&
      t('mobileProducts.transferDraft.add.justAdded', {
        product: justAdded.product,
        quantity: formatPieces(justAdded.quantity, locale),
      }),
    search(query: string) {
      const firstVariantIds = Object.keys(state.typed).filter(
        (id) => state.typed[id]?.packs || state.typed[id]?.pieces,
      );
      change({ query, firstVariantIds, limit: transferCandidatePageSize, openVariantId: null });
    },
    showMore: () => change({ limit: state.limit + transferCandidatePageSize }),
    toggleAdded: () => change({ hidesAdded: !state.hidesAdded, openVariantId: null }),
    toggleCard: (variantId: string) =>
      change({ openVariantId: state.openVariantId === variantId ? null : variantId }),
    chooseDestination(locationId: string) {
      change({ limit: transferCandidatePageSize, sourceIds: {}, openVariantId: null });
      editor.change((current) => setTransferDraftDestination(current, locationId));
    },
    chooseSource: (variantId: string, locationId: string) =>
      change({ sourceIds: { ...state.sourceIds, [variantId]: locationId } }),
    typedOf: (variantId: string) => state.typed[variantId] ?? nothingTyped,
    type(variantId: string, text: Partial<TypedGoods>) {
      const typed = { ...(state.typed[variantId] ?? nothingTyped), ...text };
      change({ typed: { ...state.typed, [variantId]: typed } });
    },
    add(candidate: TransferCandidate, fromLocationId: string, quantity: number, packSize: number | null) {
      const { variantId, productLabel } = candidate;
      if (quantity <= 0) return;
      try {
        editor.change((current) => addToTransferDraft(current, { variantId, fromLocationId }, quantity));
      } catch {
        change({ justAdded: null });
        return sheet.fail(t('mobileProducts.batchTransfer.error.tooLarge'));
      }
      sheet.fail(null);
      change({
        typed: {
          ...state.typed,
          [variantId]: { ...nothingTyped, packSize: state.typed[variantId]?.packSize ?? '' },
        },
        openVariantId: null,
        justAdded: { product: productLabel, quantity },
      });
      void savePackSize(candidate, packSize);
    },
    setTotal: (variantId: string, fromLocationId: string, total: number) =>
      editor.change((current) => setTransferDraftQuantity(current, { variantId, fromLocationId }, total)),
  };
}
