import { useState } from 'react';
import { useLocale } from '../../../../ui/LocaleProvider';
import { useRefusedEdit } from '../../../../ui/use-refused-edit';
import { useSharedForm } from '../../../../ui/use-shared-form';
import { type SheetSubmit, useSheetSubmit } from '../../../../ui/use-sheet-submit';
import type { SingleRun } from '../../../../ui/use-single-run';
import { useUnsavedForm } from '../../../../ui/use-unsaved-form';
import { type CargoForm, saveCargo } from '../../../commands/cargoes';
import type {
  CargoOverviewRow,
  ProcurementOverview,
  TransitLineRow,
} from '../../overview/procurement-overview';
import {
  type CargoDraft,
  type CargoItemView,
  type CargoTotals,
  cargoDraftSchema,
  cargoEditName,
  cargoInputOf,
  cargoItemViews,
  cargoTotals,
  draftItemOf,
  draftOfRefusedEdit,
  emptyCargoForm,
  newCargoFormName,
  openedCargoFields,
  purchasesToExpect,
} from './cargo-form';
import { translateCargoText } from './cargo-texts';

export interface CargoFormState {
  isNew: boolean;
  draft: CargoDraft;
  items: readonly CargoItemView[];
  totals: CargoTotals;
  /** What can still be put in. */
  offeredRows: readonly TransitLineRow[];
  change: (typed: Partial<Omit<CargoDraft, 'cargoId' | 'items'>>) => void;
  changeQuantity: (item: CargoItemView, quantity: string) => void;
  addItem: (row: TransitLineRow) => void;
  removeItem: (item: CargoItemView) => void;
  submit: SheetSubmit;
  /** Gives up what was typed. */
  cancel: () => void;
}

export interface CargoFormOptions {
  /** Null for a new cargo. */
  cargo: CargoOverviewRow | null;
  overview: ProcurementOverview;
  guard: SingleRun;
  onClose: () => void;
}

export function useCargoForm({ cargo, overview, guard, onClose }: CargoFormOptions): CargoFormState {
  const { locale } = useLocale();
  const [opened] = useState(() => (cargo ? openedCargoFields(cargo, overview) : undefined));
  const newFormName = cargo ? null : newCargoFormName;
  // Emptied in this window, it could still be saved: as a cargo with nothing in it.
  const shared = useSharedForm({
    name: newFormName,
    guard,
    savedElsewhereText: translateCargoText(locale, 'mobileProcurement.cargo.savedElsewhere'),
    onClose,
  });
  const refusedEdit = useRefusedEdit<CargoForm>(cargo && cargoEditName(cargo.cargoId));
  const {
    form: draft,
    change,
    forget,
  } = useUnsavedForm(newFormName, cargoDraftSchema, () =>
    cargo ? draftOfRefusedEdit(cargo, refusedEdit.form, overview) : emptyCargoForm(),
  );
  const items = cargoItemViews(draft, overview);

  const submit = useSheetSubmit({
    guard,
    failureText: translateCargoText(locale, 'mobileProcurement.error.saveCargo'),
    save: () =>
      saveCargo({
        ...cargoInputOf(draft, items, opened),
        expectedPurchaseIds: purchasesToExpect(draft, opened, overview),
      }),
    onSaved: () => shared.end(cancel),
  });

  function cancel() {
    forget();
    refusedEdit.forget();
    onClose();
  }

  const isItem =
    ({ purchaseLineId }: { purchaseLineId: string }) =>
    (item: { purchaseLineId: string }) =>
      item.purchaseLineId === purchaseLineId;
  const changeQuantity = (changed: CargoItemView, quantity: string) =>
    change(({ items }) => ({
      items: items.map((item) => (isItem(changed)(item) ? { ...item, quantity } : item)),
    }));

  return {
    isNew: cargo === null,
    draft,
    items,
    totals: cargoTotals(items),
    offeredRows: overview.unassignedTransitLineRows.filter((row) => !draft.items.some(isItem(row))),
    change,
    changeQuantity,
    addItem: (row) =>
      change(({ items }) => (items.some(isItem(row)) ? {} : { items: [...items, draftItemOf(row)] })),
    removeItem(removed) {
      if (removed.hasReceipts) changeQuantity(removed, '0');
      else change(({ items }) => ({ items: items.filter((item) => !isItem(removed)(item)) }));
    },
    submit,
    cancel,
  };
}
