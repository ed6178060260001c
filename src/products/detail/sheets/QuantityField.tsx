import { pieceUnits } from '../../../domain/text/unit-forms';
import { useLocale } from '../../../ui/LocaleProvider';
import { NumberField, type NumberFieldProps } from '../../../ui/NumberField';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';

/** Pieces; «Количество» unless it has a label of its own. */
export function QuantityField({
  label,
  ...field
}: Pick<NumberFieldProps, 'value' | 'onText' | 'kind' | 'disabled'> & { label?: string }) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  return (
    <NumberField
      kind="positiveWhole"
      required
      unit={pieceUnits[locale]}
      label={label ?? t('mobileProductDetail.actions.quantity')}
      {...field}
    />
  );
}
