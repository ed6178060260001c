// Where the pieces lie from now on, and as which goods of the catalogue.
import { useId, useMemo, useState } from 'react';
import { ProductCatalogPickerSheet } from '../../../../catalog/product-picker/ProductCatalogPickerSheet';
import { UnconfirmedStoreNotice } from '../../../../inventory/UnconfirmedStoreNotice';
import { Alert } from '../../../../ui/Alert';
import { Band } from '../../../../ui/Band';
import { Button } from '../../../../ui/Button';
import { FieldFrame } from '../../../../ui/FieldFrame';
import { useLocale } from '../../../../ui/LocaleProvider';
import { SelectField } from '../../../../ui/SelectField';
import { useText } from '../../../../ui/use-text';
import { CatalogLinkField } from '../../../line-form/CatalogLinkField';
import { catalogProductOptions } from '../../../line-form/catalog-product-options';
import { type GoodsChoice, goodsChoiceOf } from './goods-choice';
import { translateReceiveText } from './receive-texts';
import type { ReceiveFormState } from './use-receive-form';

export function PlacementSection({ receipt }: { receipt: ReceiveFormState }) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const { form, places, isLoading, unconfirmedStore } = receipt;
  const goods = goodsChoiceOf(receipt, locale);
  const countsColors = goods.variantKind === 'color';
  return (
    <Band title={t('mobileProcurement.receive.locationSection')} padded>
      <div className="grid gap-3">
        <SelectField
          required
          disabled={isLoading}
          label={t('mobileProcurement.receive.location')}
          placeholder={t('mobileProcurement.receive.selectLocation')}
          options={places.map(({ id, label }) => ({ value: id, label }))}
          value={places.some(({ id }) => id === form.locationId) ? form.locationId : null}
          onChange={(locationId) => receipt.change({ locationId })}
        />
        {unconfirmedStore && (
          <UnconfirmedStoreNotice currentStoreLabel={unconfirmedStore.currentStoreLabel} />
        )}
        {goods.product === 'open' ? (
          <OpenProduct receipt={receipt} goods={goods} />
        ) : (
          <SettledProduct receipt={receipt} goods={goods} />
        )}
        {form.existingProductId !== '' && (
          <SelectField
            required={goods.isVariantRequired}
            disabled={goods.isVariantLinked}
            label={t('mobileProcurement.receive.variant')}
            placeholder={t(
              goods.variants.length === 0
                ? 'mobileProcurement.receive.noVariants'
                : `mobileProcurement.receive.${countsColors ? 'selectColor' : 'selectSize'}`,
            )}
            options={goods.variants}
            value={
              goods.variants.some(({ value }) => value === form.existingVariantId)
                ? form.existingVariantId
                : null
            }
            onChange={receipt.chooseVariant}
          />
        )}
        {goods.isVariantMissing && (
          <Alert tone="warning">
            {t(`mobileProcurement.receive.${countsColors ? 'variantRequired' : 'sizeRequired'}`)}
          </Alert>
        )}
      </div>
    </Band>
  );
}

interface ProductFieldProps {
  receipt: ReceiveFormState;
  goods: GoodsChoice;
}

/** A catalogue has thousands of goods: they are searched, not leafed through. */
function OpenProduct({ receipt, goods }: ProductFieldProps) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const { catalogue } = receipt;
  const options = useMemo(() => catalogProductOptions(catalogue, locale), [catalogue, locale]);
  /** Null while the picker is closed. */
  const [query, setQuery] = useState<string | null>(null);
  return (
    <>
      <CatalogLinkField
        label={t('mobileProcurement.receive.catalogProduct')}
        text={goods.productLabel ?? t('mobileProcurement.receive.createProduct')}
        placeholder=""
        disabled={receipt.isLoading}
        onPick={() => setQuery('')}
      />
      {query !== null && (
        <ProductCatalogPickerSheet
          query={query}
          options={options}
          onQueryChange={setQuery}
          onSelect={({ id }) => {
            receipt.chooseProduct(id);
            setQuery(null);
          }}
          onClose={() => setQuery(null)}
        />
      )}
    </>
  );
}

function SettledProduct({ receipt, goods }: ProductFieldProps) {
  const t = useText(translateReceiveText);
  const id = useId();
  return (
    <FieldFrame id={id} label={t('mobileProcurement.receive.catalogProduct')}>
      <div className="flex min-h-12 items-center justify-between gap-3">
        <span className="min-w-0 font-semibold wrap-anywhere">{goods.productLabel}</span>
        {goods.product === 'linked' ? (
          <span className="text-small text-ink-muted">{t('mobileProcurement.receive.linkedInPurchase')}</span>
        ) : (
          <Button look="text" disabled={receipt.isLoading} onClick={receipt.resetProduct}>
            {t('mobileProcurement.receive.reset')}
          </Button>
        )}
      </div>
    </FieldFrame>
  );
}
