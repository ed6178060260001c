import { formatCount } from '../../../domain/format/numbers';
import { pieceUnitForms, pieceUnits } from '../../../domain/text/unit-forms';
import { Alert } from '../../../ui/Alert';
import { Field } from '../../../ui/Field';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { BookedDayField } from '../../ui/BookedDayField';
import { NoteField } from '../../ui/NoteField';
import { translateSheetsText } from './sheets-texts';
import { type ShortageOptions, useShortage } from './use-shortage';

export function ShortageSheet(options: ShortageOptions) {
  const { locale } = useLocale();
  const t = useText(translateSheetsText);
  const { fields, quantityText, freePieces, change, submit } = useShortage(options);
  return (
    <FormSheet
      title={t('mobileProcurement.shortage.title', { product: options.openedRow.modelName })}
      description={t('mobileProcurement.shortage.description')}
      descriptionMode="visible"
      submit={submit}
      submitLabel={t('mobileProcurement.shortage.record')}
      onClose={options.onClose}
    >
      <Alert tone="warning">
        {t('mobileProcurement.shortage.available', {
          pieces: formatCount(freePieces, locale, pieceUnitForms),
        })}
      </Alert>
      <BookedDayField
        required
        label={t('mobileProcurement.shortage.date')}
        value={fields.dayKey}
        onChange={(dayKey) => change({ dayKey })}
      />
      <Field
        required
        type="number"
        inputMode="numeric"
        min={1}
        max={freePieces}
        step={1}
        label={t('mobileProcurement.field.quantity')}
        unit={pieceUnits[locale]}
        value={quantityText}
        onText={(quantity) => change({ quantity })}
      />
      <NoteField value={fields.note} onText={(note) => change({ note })} />
    </FormSheet>
  );
}
