import { useState } from 'react';
import type { CatalogLocationOption } from '../../../../catalog/list/catalog-location-options';
import type { StoreConfirmation } from '../../../../catalog/list/use-store-confirmation';
import { useLocale } from '../../../../ui/LocaleProvider';
import { useLiveTodayDayKey } from '../../../../ui/use-live-today-day-key';
import { useSharedForm } from '../../../../ui/use-shared-form';
import { type SheetSubmit, useSheetSubmit } from '../../../../ui/use-sheet-submit';
import type { SingleRun } from '../../../../ui/use-single-run';
import { useUnsavedForm } from '../../../../ui/use-unsaved-form';
import { receivePurchaseLine } from '../../../commands/receipts';
import type { Catalogue } from '../../../line-form/catalog-product-options';
import { useCatalogue } from '../../../line-form/use-catalog-product-options';
import { useReceivingPlaces } from '../../../ui/use-receiving-places';
import type { ProcurementOverview, TransitLineRow } from '../../overview/procurement-overview';
import { type ReceiveLimitWarning, receiveLimitWarning } from '../../overview/receive-proposals';
import { findNamesake } from './goods-choice';
import {
  amountToCorrect,
  costOfLatestReceipt,
  proposeCost,
  type ReceiveForm,
  receiptFormName,
  receiptInputOf,
  receivedQuantityOfForm,
  receiveFormOf,
  type SalePrices,
  type TypedReceipt,
  typedReceiptSchema,
} from './receive-form';
import { type ReceiveTarget, receiveTargetNow } from './receive-target';
import { translateReceiveText } from './receive-texts';

const nothingRead: Catalogue = { products: [], productVariants: [] };

export interface ReceiveFormState {
  target: ReceiveTarget;
  form: ReceiveForm;
  receivedPieces: number;
  warning: ReceiveLimitWarning | null;
  /** What the price adds to the supplier's account, in his money; the receipt itself does not. */
  amountToCorrect: number;
  /** Prices and places of the catalogue are not there yet. */
  isLoading: boolean;
  catalogue: Catalogue;
  places: readonly CatalogLocationOption[];
  /** Saving makes it the current one. */
  unconfirmedStore: StoreConfirmation | null;
  change: (typed: TypedReceipt) => void;
  changeQuantity: (typed: Pick<TypedReceipt, 'receivedPackCount' | 'receivedLooseQuantity'>) => void;
  /** By hand, and not by the order. */
  isProductChosen: boolean;
  chooseProduct: (productId: string) => void;
  /** Gives up the proposed goods for those of the line's name, new ones if there are none. */
  resetProduct: () => void;
  chooseVariant: (variantId: string) => void;
  submit: SheetSubmit;
  /** Gives up what was typed. */
  cancel: () => void;
}

export interface ReceiveFormOptions {
  /** As it was when the sheet opened. */
  openedRow: TransitLineRow;
  overview: ProcurementOverview;
  guard: SingleRun;
  onClose: () => void;
}

export function useReceiveForm({
  openedRow,
  overview,
  guard,
  onClose,
}: ReceiveFormOptions): ReceiveFormState {
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const { places, unconfirmedStoreFor } = useReceivingPlaces();
  const unsaved = useUnsavedForm<TypedReceipt>(receiptFormName(openedRow), typedReceiptSchema, () => ({}));
  // The cost that the owner has looked at stays the one that is booked, until he chooses other goods.
  const [cost, setCost] = useState(() =>
    proposeCost(openedRow, unsaved.form.existingProductId || openedRow.linkedProductId, overview),
  );
  const [keptPrices, keepPrices] = useState<Partial<SalePrices>>({});

  const shared = useSharedForm({
    name: receiptFormName(openedRow),
    records: overview.purchaseReceipts,
    guard,
    savedElsewhereText: translateReceiveText(locale, 'mobileProcurement.receive.savedElsewhere'),
    onClose,
  });
  const { id = shared.id } = unsaved.form;
  // Whoever types on in another window writes the same receipt.
  const change = (typed: TypedReceipt) => unsaved.change({ id, ...typed });

  const target = receiveTargetNow(openedRow, overview);
  const { row } = target;
  const catalogue = useCatalogue(unsaved.form.existingProductId || row.linkedProductId || target.sameGoodsId);
  const isOperational = row.purchaseMode === 'operational';
  const isLoading = isOperational && !(catalogue && places);
  const shownCatalogue = (isOperational && !isLoading && catalogue) || nothingRead;
  const form = receiveFormOf(unsaved.form, {
    target,
    cost,
    keptPrices,
    catalogue: shownCatalogue,
    places: places ?? [],
    today,
  });
  const receivedPieces = receivedQuantityOfForm(form, row.piecesPerPack);
  const unconfirmedStore = isOperational ? unconfirmedStoreFor(form.locationId) : null;

  const submit = useSheetSubmit({
    guard,
    failureText: translateReceiveText(locale, 'mobileProcurement.error.saveReceipt'),
    async save() {
      await unconfirmedStore?.onConfirmCurrentStore();
      await receivePurchaseLine({ id, ...receiptInputOf(form, row, locale) });
    },
    onSaved: () => shared.end(cancel),
  });

  const isProductChosen = unsaved.form.existingProductId !== undefined;

  // What was typed is meant for these pieces, also when their goods are chosen only afterwards.
  function chooseProduct(existingProductId: string) {
    setCost((shown) => ({ ...shown, ...costOfLatestReceipt(row, existingProductId, overview) }));
    keepPrices({});
    change({ existingVariantId: undefined, existingProductId });
  }

  function cancel() {
    unsaved.forget();
    onClose();
  }

  return {
    target,
    form,
    receivedPieces,
    warning: receiveLimitWarning({
      receivedQuantityPieces: receivedPieces,
      orderRemainingQuantityPieces: target.orderRemainingPieces,
      sourceAvailableQuantityPieces: target.availablePieces,
    }),
    amountToCorrect: amountToCorrect(form, row, overview),
    isLoading,
    catalogue: shownCatalogue,
    places: places ?? [],
    unconfirmedStore,
    change,
    // Both say one number together: once one is typed, the other no longer follows the books.
    changeQuantity: (typed) =>
      change({
        receivedPackCount: form.receivedPackCount,
        receivedLooseQuantity: form.receivedLooseQuantity,
        ...typed,
      }),
    isProductChosen,
    chooseProduct,
    resetProduct() {
      const namesake = findNamesake(row, shownCatalogue);
      if (namesake) {
        chooseProduct(namesake.id);
        return;
      }
      const { wholesalePriceUzs, retailPriceUzs } = form;
      keepPrices({ wholesalePriceUzs, retailPriceUzs });
      change({ existingProductId: '', existingVariantId: '' });
    },
    chooseVariant(existingVariantId) {
      keepPrices({});
      change({ existingVariantId });
    },
    submit,
    cancel,
  };
}
