// New goods come into the book: one product with all its colours, or several products one after another.
import { type FormEvent, useId, useRef } from 'react';
import { UnconfirmedStoreNotice } from '../../inventory/UnconfirmedStoreNotice';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Choice } from '../../ui/Choice';
import { useGiveUpQuestion } from '../../ui/use-give-up-question';
import { useText } from '../../ui/use-text';
import { BulkProductForm } from './BulkProductForm';
import { translateNewProductText } from './new-product-texts';
import { SingleProductForm } from './SingleProductForm';
import { isStockEntered } from './single-product';
import { findOtherPlace, type StockEntryPlaces, shownStockEntryLocation } from './stock-entry-location';
import { hasPositiveQuantityText } from './typed-product';
import { useBulkProducts } from './use-bulk-products';
import { useProductSaving } from './use-product-saving';
import { useSingleProduct } from './use-single-product';
import { newProductsFormName, useUnsavedProducts } from './use-unsaved-products';

export interface CreateProductSheetProps extends StockEntryPlaces {
  /** The current store was only chosen by default; goods that lie there ask for its confirmation. */
  storeSelectionRequired: boolean;
  currentStoreLabel: string | null;
  onConfirmCurrentStore: () => Promise<void>;
  onClose: () => void;
  /** Only after a single product. */
  onCreated: (productId: string) => void;
}

export function CreateProductSheet({
  activeLocations,
  storeLocationId,
  storeSelectionRequired,
  currentStoreLabel,
  onConfirmCurrentStore,
  onClose,
  onCreated,
}: CreateProductSheetProps) {
  const t = useText(translateNewProductText);
  const formId = useId();
  const formRef = useRef<HTMLFormElement>(null);
  const nameRef = useRef<HTMLInputElement>(null);
  const places = { activeLocations, storeLocationId };
  const unsaved = useUnsavedProducts(shownStockEntryLocation(storeLocationId, places));
  const saving = useProductSaving(onConfirmCurrentStore);
  const single = useSingleProduct({
    unsaved,
    saving,
    places,
    onSaved(productId) {
      onClose();
      onCreated(productId);
    },
  });
  const bulk = useBulkProducts({ unsaved, saving, places, onSaved: onClose });

  const { mode } = unsaved.form;
  const isBulk = mode === 'bulk';
  const withPieces = isBulk
    ? bulk.rows.filter(({ initialQuantity }) => hasPositiveQuantityText(initialQuantity))
    : [single.form].filter(isStockEntered);
  const mustConfirm = storeSelectionRequired && withPieces.length > 0;
  const otherPlace = withPieces.map(({ locationId }) => findOtherPlace(locationId, places)).find(Boolean);

  function submit(event: FormEvent) {
    event.preventDefault();
    if (isBulk) return bulk.save();
    const fieldInTheWay = single.save();
    const field = fieldInTheWay && formRef.current?.elements.namedItem(fieldInTheWay);
    if (field instanceof HTMLElement) field.focus();
  }

  const givingUp = useGiveUpQuestion(newProductsFormName, () => {
    single.discard();
    onClose();
  });
  const saveAction = mustConfirm ? 'confirmSave' : 'save';
  const bulkCount = bulk.rows.length === 1 ? 'one' : 'many';
  return (
    <BottomSheet
      title={t('mobileProducts.create.title')}
      closeLabel={t('mobileProducts.create.close')}
      closeDisabled={saving.isSaving}
      initialFocusRef={nameRef}
      onClose={onClose}
      footer={
        <>
          {otherPlace && (
            <Alert tone="warning" className="basis-full">
              {t('mobileProducts.create.field.otherPlace', { place: otherPlace.label })}
            </Alert>
          )}
          {saving.error && <Alert className="basis-full">{saving.error}</Alert>}
          {isBulk ? (
            <Button
              look="secondary"
              aria-label={t('mobileProducts.create.action.addEmpty')}
              disabled={saving.isSaving}
              onClick={bulk.addBlank}
            >
              {t('mobileProducts.create.action.add')}
            </Button>
          ) : (
            <Button look="secondary" disabled={saving.isSaving} onClick={givingUp.onCancel}>
              {t('mobileProducts.create.action.cancel')}
            </Button>
          )}
          <Button
            type="submit"
            form={formId}
            busy={saving.isSaving}
            busyLabel={t('mobileProducts.create.action.saving')}
            aria-label={
              isBulk
                ? t(`mobileProducts.create.action.${saveAction}BulkAria.${bulkCount}`, {
                    count: bulk.rows.length,
                  })
                : t(`mobileProducts.create.action.${saveAction}ProductAria`)
            }
          >
            {t(`mobileProducts.create.action.${saveAction}`)}
          </Button>
        </>
      }
    >
      {/* The browser's own words about an empty field would come in the phone's language. */}
      <form ref={formRef} id={formId} noValidate inert={saving.isSaving} onSubmit={submit}>
        {mustConfirm && (
          <Band padded>
            <UnconfirmedStoreNotice currentStoreLabel={currentStoreLabel} />
          </Band>
        )}
        <Choice
          className="mb-3"
          label={t('mobileProducts.create.title')}
          value={mode}
          onChange={(next) => {
            unsaved.change({ mode: next });
            saving.forgetError();
          }}
          options={[
            { value: 'single', label: t('mobileProducts.create.mode.single') },
            { value: 'bulk', label: t('mobileProducts.create.mode.bulk') },
          ]}
        />
        {isBulk ? (
          <BulkProductForm bulk={bulk} places={places} />
        ) : (
          <SingleProductForm single={single} places={places} nameRef={nameRef} />
        )}
      </form>
      {givingUp.question}
    </BottomSheet>
  );
}
