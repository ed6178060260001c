// What travels in one bag or press: its goods, and behind a fold what is known of the bag itself.
import { Truck } from 'lucide-react';
import { useState } from 'react';
import { formatDayKey } from '../../../../domain/format/dates';
import { formatCount } from '../../../../domain/format/numbers';
import { textLengthLimits } from '../../../../domain/records/limits';
import type { CargoKind } from '../../../../domain/records/procurement';
import { labelForCargoKind } from '../../../../domain/text/labels';
import { pieceUnitForms, pieceUnits } from '../../../../domain/text/unit-forms';
import { Badge } from '../../../../ui/Badge';
import { Band } from '../../../../ui/Band';
import { Button } from '../../../../ui/Button';
import { DateInputField } from '../../../../ui/DateInputField';
import { EmptyState } from '../../../../ui/EmptyState';
import { FactText } from '../../../../ui/FactText';
import { Field } from '../../../../ui/Field';
import { Fold } from '../../../../ui/Fold';
import { FormSheet } from '../../../../ui/FormSheet';
import { PlusIcon } from '../../../../ui/icons';
import { useLocale } from '../../../../ui/LocaleProvider';
import { NumberField } from '../../../../ui/NumberField';
import { SelectField } from '../../../../ui/SelectField';
import { useText } from '../../../../ui/use-text';
import { NoteField } from '../../../ui/NoteField';
import { purchasePositionUnitForms, supplierUnitForms } from '../../../ui/unit-forms';
import { CargoPickerSheet } from './CargoPickerSheet';
import { type CargoItemView, cargoEditName, newCargoFormName } from './cargo-form';
import { translateCargoText } from './cargo-texts';
import { type CargoFormOptions, type CargoFormState, useCargoForm } from './use-cargo-form';

const cargoKinds: readonly CargoKind[] = ['bag', 'press'];

export function CargoSheet(options: CargoFormOptions) {
  const t = useText(translateCargoText);
  const cargo = useCargoForm(options);
  const [isPicking, setPicking] = useState(false);
  const isEmpty = cargo.items.length === 0;
  return (
    <>
      <FormSheet
        fullScreen
        title={t(cargo.isNew ? 'mobileProcurement.cargo.newTitle' : 'mobileProcurement.cargo.editTitle')}
        description={t('mobileProcurement.cargo.formDescription')}
        submit={cargo.submit}
        isQuiet={isEmpty}
        onClose={options.onClose}
        onCancel={cargo.cancel}
        formName={options.cargo ? cargoEditName(options.cargo.cargoId) : newCargoFormName}
      >
        <Band>
          <div className="px-4 pb-3">
            <Button
              look={isEmpty ? 'primary' : 'secondary'}
              icon={<PlusIcon className="size-5" />}
              onClick={() => setPicking(true)}
              className="w-full"
            >
              {t('mobileProcurement.cargo.addProduct')}
            </Button>
          </div>
          <CargoParameters cargo={cargo} />
        </Band>
        {isEmpty ? (
          <EmptyState icon={<Truck className="size-7" />} title={t('mobileProcurement.cargo.formEmpty')}>
            {t('mobileProcurement.cargo.formEmptyHint')}
          </EmptyState>
        ) : (
          <Band divided>
            {cargo.items.map((item) => (
              <CargoItem key={item.purchaseLineId} cargo={cargo} item={item} />
            ))}
            <CargoTotals totals={cargo.totals} />
          </Band>
        )}
      </FormSheet>
      {isPicking && (
        <CargoPickerSheet
          rows={cargo.offeredRows}
          onPick={(row) => {
            cargo.addItem(row);
            setPicking(false);
          }}
          onClose={() => setPicking(false)}
        />
      )}
    </>
  );
}

function CargoParameters({ cargo: { draft, change } }: { cargo: CargoFormState }) {
  const { locale } = useLocale();
  const t = useText(translateCargoText);
  const { cargoKind, label, estimatedArrivalDayKey, totalCostUsd, note } = draft;
  const kind = labelForCargoKind(cargoKind, locale);
  const summary = [
    kind,
    label,
    estimatedArrivalDayKey && formatDayKey(estimatedArrivalDayKey, locale),
    totalCostUsd && `${totalCostUsd} USD`,
  ];
  return (
    <Fold title={t('mobileProcurement.cargo.parameters')} summary={summary.filter(Boolean).join(' · ')}>
      <div className="grid gap-3 px-4 pt-1 pb-4">
        <SelectField
          label={t('mobileProcurement.field.type')}
          options={cargoKinds.map((value) => ({ value, label: labelForCargoKind(value, locale) }))}
          value={cargoKind}
          onChange={(cargoKind) => change({ cargoKind })}
        />
        <Field
          label={t('mobileProcurement.cargo.name')}
          placeholder={`${kind} 1`}
          autoComplete="off"
          maxLength={textLengthLimits.short}
          value={label}
          onText={(label) => change({ label })}
        />
        <DateInputField
          label={t('mobileProcurement.cargo.arrival')}
          value={estimatedArrivalDayKey}
          onChange={(estimatedArrivalDayKey) => change({ estimatedArrivalDayKey })}
        />
        <NumberField
          kind="decimal"
          label={t('mobileProcurement.cargo.costUsd')}
          placeholder="0"
          unit="USD"
          value={totalCostUsd}
          onText={(totalCostUsd) => change({ totalCostUsd })}
        />
        <NoteField value={note} onText={(note) => change({ note })} />
      </div>
    </Fold>
  );
}

function CargoItem({ cargo, item }: { cargo: CargoFormState; item: CargoItemView }) {
  const { locale } = useLocale();
  const t = useText(translateCargoText);
  return (
    <div className="px-4 py-3">
      <div className="flex flex-wrap items-start gap-x-3">
        <div className="min-w-0 flex-[1_1_8rem]">
          <div className="text-small text-ink-muted wrap-anywhere">
            <FactText>{[item.variantLabel, item.supplierName].filter(Boolean).join(' · ')}</FactText>
          </div>
          <div className="flex flex-wrap items-center gap-x-2">
            <span className="text-heading wrap-anywhere">{item.modelName}</span>
            {item.isLocked ? (
              <Badge small tone="success">
                {t('mobileProcurement.cargo.alreadyReceived')}
              </Badge>
            ) : (
              <Badge small tone="info">
                {t('mobileProcurement.cargo.reserved', {
                  pieces: formatCount(item.pieces, locale, pieceUnitForms),
                })}
              </Badge>
            )}
          </div>
        </div>
        {!item.isLocked && !item.isEmptied && (
          <Button look="text" className="-mt-2 ml-auto" onClick={() => cargo.removeItem(item)}>
            {t('mobileProcurement.action.remove')}
          </Button>
        )}
      </div>
      <NumberField
        disabled={item.isLocked}
        label={t(
          item.isLocked ? 'mobileProcurement.cargo.remainingField' : 'mobileProcurement.cargo.quantityField',
        )}
        labelAt="side"
        note={
          item.isLocked
            ? undefined
            : t('mobileProcurement.cargo.available', {
                pieces: formatCount(item.freePieces, locale, pieceUnitForms),
              })
        }
        unit={pieceUnits[locale]}
        value={item.quantityText}
        onText={(quantity) => cargo.changeQuantity(item, quantity)}
        className="mt-2"
      />
      {item.isLocked && (
        <p className="mt-1 text-small text-ink-muted">{t('mobileProcurement.cargo.lockedHint')}</p>
      )}
    </div>
  );
}

function CargoTotals({ totals }: Pick<CargoFormState, 'totals'>) {
  const { locale } = useLocale();
  const t = useText(translateCargoText);
  return (
    <div className="flex flex-wrap justify-between gap-x-3 px-4 py-3 text-small text-ink-muted">
      <span>
        {formatCount(totals.items, locale, purchasePositionUnitForms)} ·{' '}
        {formatCount(totals.suppliers, locale, supplierUnitForms)}
      </span>
      <span className="font-semibold text-ink">
        {t('mobileProcurement.cargo.summaryAllocated', {
          pieces: formatCount(totals.pieces, locale, pieceUnitForms),
        })}
      </span>
    </div>
  );
}
