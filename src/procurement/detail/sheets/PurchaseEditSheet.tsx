import { useState } from 'react';
import { ProductCatalogPickerSheet } from '../../../catalog/product-picker/ProductCatalogPickerSheet';
import { FormSheet } from '../../../ui/FormSheet';
import { useRefusedEdit } from '../../../ui/use-refused-edit';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { type PurchaseForm, purchaseFieldsOf } from '../../commands/purchase-form';
import { savePurchase } from '../../commands/purchases';
import { useCatalogProductOptions } from '../../line-form/use-catalog-product-options';
import { purchaseEditName } from '../../purchases/sheets/returned-forms';
import type { PurchaseDetailView } from '../model/purchase-detail';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';
import { EditedLine, type EditedLineActions } from './EditedLine';
import { PurchaseHeadFields } from './PurchaseHeadFields';
import { purchaseEditDraft, purchaseFormOfDraft, relinkEditedLine } from './purchase-edit';
import { useSupplierChoice } from './use-supplier-choice';

interface PurchaseEditSheetProps {
  view: PurchaseDetailView;
  syncRefusal: string | null;
  onClose: () => void;
}

export function PurchaseEditSheet({ view, syncRefusal, onClose }: PurchaseEditSheetProps) {
  const t = useText(translatePurchaseDetailText);
  const { purchase, lines } = view.bundle;
  const [opened] = useState(() => purchaseFieldsOf(purchase, lines));
  const refusedEdit = useRefusedEdit<PurchaseForm>(purchaseEditName(purchase.id));
  const [draft, setDraft] = useState(() => purchaseEditDraft(view, refusedEdit.form));
  const [picked, setPicked] = useState<{ lineId: string; query: string } | null>(null);
  const options = useCatalogProductOptions();
  const suppliers = useSupplierChoice(view, draft.supplierId);
  const submit = useSheetSubmit({
    save: async () => savePurchase({ purchaseId: purchase.id, ...purchaseFormOfDraft(draft, view), opened }),
    failureText: t('mobilePurchaseDetail.error.saveEdit'),
    onSaved: cancel,
    refusal: syncRefusal,
  });

  function cancel() {
    refusedEdit.forget();
    onClose();
  }

  // The same functions every time: a letter typed into one of forty lines draws that line alone.
  const [lineActions] = useState(
    (): EditedLineActions => ({
      change: (line) =>
        setDraft((current) => ({
          ...current,
          lines: current.lines.map((other) => (other.id === line.id ? line : other)),
        })),
      remove: (lineId) =>
        setDraft((current) => ({ ...current, lines: current.lines.filter(({ id }) => id !== lineId) })),
      pickProduct: ({ id, modelName }) => setPicked({ lineId: id, query: modelName }),
    }),
  );

  const pickedLine = draft.lines.find(({ id }) => id === picked?.lineId);
  return (
    <>
      <FormSheet
        fullScreen
        title={t('mobilePurchaseDetail.edit.title')}
        description={t('mobilePurchaseDetail.edit.description')}
        submit={submit}
        isDisabled={draft.orderedDayKey === ''}
        onClose={onClose}
        onCancel={cancel}
        formName={purchaseEditName(purchase.id)}
      >
        <PurchaseHeadFields
          draft={draft}
          supplierOptions={suppliers.options}
          onChange={(changes) => setDraft((current) => ({ ...current, ...changes }))}
        />
        {draft.lines.map((line, index) => (
          <EditedLine
            key={line.id}
            line={line}
            number={index + 1}
            currency={suppliers.currency}
            canRemove={draft.lines.length > 1}
            actions={lineActions}
          />
        ))}
      </FormSheet>
      {picked && pickedLine && (
        <ProductCatalogPickerSheet
          query={picked.query}
          options={options}
          onQueryChange={(query) => setPicked({ ...picked, query })}
          onSelect={(option) => {
            lineActions.change(relinkEditedLine(pickedLine, option));
            setPicked(null);
          }}
          onClose={() => setPicked(null)}
        />
      )}
    </>
  );
}
