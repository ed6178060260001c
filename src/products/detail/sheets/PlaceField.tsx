import { SelectField, type SelectFieldProps } from '../../../ui/SelectField';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import type { StockPlace } from './stock-choices';

interface PlaceFieldProps extends Pick<SelectFieldProps<string>, 'label' | 'note' | 'disabled' | 'onChange'> {
  places: readonly StockPlace[];
  /** One that is not offered any more has to be chosen again. */
  value: string | null;
}

export function PlaceField({ places, value, ...field }: PlaceFieldProps) {
  const t = useText(translateProductDetailText);
  return (
    <SelectField
      {...field}
      placeholder={t('mobileProductDetail.actions.selectLocation')}
      options={places.map(({ id, label }) => ({ value: id, label }))}
      value={places.some(({ id }) => id === value) ? value : null}
    />
  );
}
