// Goods have arrived: how many, what a piece has cost in the end, what it sells for, and where it lies now.
import { getActiveMoneyConfig, getCurrencyLabel } from '../../../../domain/format/money';
import { formatCount, formatNumber } from '../../../../domain/format/numbers';
import { formatVariantLabel } from '../../../../domain/records/names';
import { pieceUnitForms, pieceUnits } from '../../../../domain/text/unit-forms';
import { Alert } from '../../../../ui/Alert';
import { AmountRow } from '../../../../ui/AmountRow';
import { Band } from '../../../../ui/Band';
import { Columns } from '../../../../ui/Columns';
import { FactText } from '../../../../ui/FactText';
import { FormSheet } from '../../../../ui/FormSheet';
import { useLocale } from '../../../../ui/LocaleProvider';
import { NumberField } from '../../../../ui/NumberField';
import { useText } from '../../../../ui/use-text';
import { BookedDayField } from '../../../ui/BookedDayField';
import { cargoKindAndName, purchaseModeLabel } from '../../../ui/labels';
import { NoteField } from '../../../ui/NoteField';
import { LandedCostCalculatorSection } from './LandedCostCalculatorSection';
import { receiveCostSummaryText } from './landed-cost-form';
import { PlacementSection } from './PlacementSection';
import { receiptFormName } from './receive-form';
import { translateReceiveText } from './receive-texts';
import { type ReceiveFormOptions, type ReceiveFormState, useReceiveForm } from './use-receive-form';

export function ReceiveSheet(options: ReceiveFormOptions) {
  const t = useText(translateReceiveText);
  const receipt = useReceiveForm(options);
  const { row } = receipt.target;
  return (
    <FormSheet
      fullScreen
      title={t('mobileProcurement.receive.title', { product: row.modelName })}
      description={t('mobileProcurement.receive.description')}
      submit={receipt.submit}
      submitLabel={t('mobileProcurement.action.receive')}
      isDisabled={receipt.isLoading}
      onClose={options.onClose}
      onCancel={receipt.cancel}
      formName={receiptFormName(options.openedRow)}
    >
      <SourceSection receipt={receipt} />
      <QuantitySection receipt={receipt} />
      <LandedCostCalculatorSection
        form={receipt.form}
        supplierCurrency={row.supplierCurrency}
        amountToCorrect={receipt.amountToCorrect}
        onChange={receipt.change}
      />
      <SalePricesSection receipt={receipt} />
      {row.purchaseMode === 'operational' ? (
        <PlacementSection receipt={receipt} />
      ) : (
        <Band padded>
          <Alert tone="info">{t('mobileProcurement.receive.historicalDetail')}</Alert>
        </Band>
      )}
      <SummarySection receipt={receipt} />
    </FormSheet>
  );
}

interface SectionProps {
  receipt: ReceiveFormState;
}

function SourceSection({ receipt: { target } }: SectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const { row, availablePieces } = target;
  const source = row.cargoKind
    ? cargoKindAndName({ cargoKind: row.cargoKind, label: row.cargoLabel }, locale)
    : t('mobileProcurement.receive.withoutCargo');
  const goods = [formatVariantLabel(row.color, row.sizeRangeText), row.supplierName];
  const facts = [
    [t('mobileProcurement.receive.source'), source],
    [t('mobileProcurement.receive.pack'), formatCount(row.piecesPerPack, locale, pieceUnitForms)],
  ];
  return (
    <Band padded className="[&>div]:pt-0">
      <div className="flex gap-3">
        <div className="min-w-0 flex-1">
          <div className="text-small text-ink-muted">{t('mobileProcurement.receive.productHeading')}</div>
          <div className="text-heading wrap-anywhere">{row.modelName}</div>
          <div className="text-small text-ink-muted">
            <FactText>{goods.filter(Boolean).join(' · ')}</FactText>
          </div>
        </div>
        <div className="text-right">
          <div className="text-title">{formatNumber(availablePieces, locale)}</div>
          <div className="text-micro text-ink-muted">{t('mobileProcurement.receive.available')}</div>
        </div>
      </div>
      <div className="mt-1 flex flex-wrap gap-x-4 text-small text-ink-muted">
        {facts.map(([label, value]) => (
          <span key={label}>
            {label} <span className="font-medium text-ink">{value}</span>
          </span>
        ))}
      </div>
      {row.purchaseMode === 'historical' && (
        <Alert tone="warning" className="mt-3">
          {t('mobileProcurement.receive.historicalShort')}
        </Alert>
      )}
    </Band>
  );
}

function QuantitySection({ receipt }: SectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const { form, warning, target } = receipt;
  // A number never stands at the end of a line without its word.
  const pieces = (count: number) => formatCount(count, locale, pieceUnitForms).replaceAll(' ', '\u00a0');
  const warningKeys = {
    overage: 'mobileProcurement.receive.overage',
    sourceLimit:
      target.row.receiveSource === 'cargo'
        ? 'mobileProcurement.receive.limitCargo'
        : 'mobileProcurement.receive.limitUnassigned',
  } as const;
  return (
    <Band title={t('mobileProcurement.receive.quantitySection')} padded>
      <div className="grid gap-3">
        <BookedDayField
          required
          label={t('mobileProcurement.receive.date')}
          value={form.receivedDayKey}
          standingDayKey={target.latestReceiptDayKey}
          onChange={(receivedDayKey) => receipt.change({ receivedDayKey })}
        />
        <Columns>
          <NumberField
            required
            label={t('mobileProcurement.receive.fullPacks')}
            unit={`× ${pieces(target.row.piecesPerPack)}`}
            value={form.receivedPackCount}
            onText={(receivedPackCount) => receipt.changeQuantity({ receivedPackCount })}
          />
          <NumberField
            required
            label={t('mobileProcurement.receive.loosePieces')}
            unit={pieceUnits[locale]}
            value={form.receivedLooseQuantity}
            onText={(receivedLooseQuantity) => receipt.changeQuantity({ receivedLooseQuantity })}
          />
        </Columns>
        <div role="status" className="text-heading">
          {t('mobileProcurement.receive.total', { pieces: pieces(receipt.receivedPieces) })}
        </div>
        {warning && (
          <Alert tone="warning">{t(warningKeys[warning.kind], { pieces: pieces(warning.pieces) })}</Alert>
        )}
      </div>
    </Band>
  );
}

function SalePricesSection({ receipt: { form, isLoading, change } }: SectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const { currency } = getActiveMoneyConfig();
  const common = {
    kind: 'money',
    required: true,
    disabled: isLoading,
    unit: getCurrencyLabel(locale),
  } as const;
  return (
    <Band title={t('mobileProcurement.receive.pricesSection')} padded>
      <Columns>
        <NumberField
          {...common}
          label={t('mobileProcurement.receive.wholesalePrice', { currency })}
          value={form.wholesalePriceUzs}
          onText={(wholesalePriceUzs) => change({ wholesalePriceUzs })}
        />
        <NumberField
          {...common}
          label={t('mobileProcurement.receive.retailPrice', { currency })}
          value={form.retailPriceUzs}
          onText={(retailPriceUzs) => change({ retailPriceUzs })}
        />
      </Columns>
      {isLoading && (
        <p role="status" className="mt-2 text-small text-ink-muted">
          {t('mobileProcurement.receive.catalogLoading')}
        </p>
      )}
    </Band>
  );
}

function SummarySection({ receipt: { form, target, places, receivedPieces, change } }: SectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const { purchaseMode } = target.row;
  const place = places.find(({ id }) => id === form.locationId)?.label;
  return (
    <Band title={t('mobileProcurement.receive.beforeSave')} padded>
      <AmountRow label={t('mobileProcurement.receive.toReceive')}>
        <span className="font-semibold">{formatCount(receivedPieces, locale, pieceUnitForms)}</span>
      </AmountRow>
      <AmountRow label={t('mobileProcurement.receive.cost.section')}>
        <span className="font-semibold">{receiveCostSummaryText(form, locale)}</span>
      </AmountRow>
      {purchaseMode === 'historical' ? (
        <AmountRow label={t('mobileProcurement.receive.mode')}>
          <span className="font-semibold">{purchaseModeLabel(purchaseMode, locale)}</span>
        </AmountRow>
      ) : (
        <AmountRow label={t('mobileProcurement.receive.store')}>
          <span className="font-semibold">{place ?? t('mobileProcurement.receive.selectStore')}</span>
        </AmountRow>
      )}
      <NoteField className="mt-3" value={form.note} onText={(note) => change({ note })} />
    </Band>
  );
}
