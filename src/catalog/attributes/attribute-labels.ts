import type { GarmentType, Season } from '../../domain/records/products';
import type { TranslationParameters } from '../../domain/text/translate';
import {
  type AttributeGroup,
  type AttributeValueRef,
  attributeGroups,
  garmentTypeValues,
  productSeasonValues,
} from './product-attributes';
import type { ProductAttributesTextKey } from './product-attributes-texts';

type Translate = (key: ProductAttributesTextKey, parameters?: TranslationParameters) => string;

export const attributeGroupLabelKeys = labelKeys<AttributeGroup, 'group'>(attributeGroups, 'group');
export const seasonLabelKeys = labelKeys<Season, 'season'>(productSeasonValues, 'season');
export const garmentTypeLabelKeys = labelKeys<GarmentType, 'type'>(garmentTypeValues, 'type');

/** Seasons and garment types are translated; all other values are shown as they were typed. */
export function attributeValueLabel(
  translate: Translate,
  group: AttributeValueRef['group'],
  value: string,
): string {
  if (group === 'season' && isKeyOf(seasonLabelKeys, value)) return translate(seasonLabelKeys[value]);
  if (group === 'garmentType' && isKeyOf(garmentTypeLabelKeys, value)) {
    return translate(garmentTypeLabelKeys[value]);
  }
  return value;
}

export function attributeValuesLabel(
  translate: Translate,
  group: AttributeValueRef['group'],
  values: readonly string[],
): string {
  const labels = values.map((value) => attributeValueLabel(translate, group, value));
  const [first, second] = labels;
  if (first === undefined) return translate('mobileProductAttributes.value.empty');
  return group === 'season' && second !== undefined && labels.length === 2
    ? translate('mobileProductAttributes.season.pair', { first, second })
    : labels.join(', ');
}

function labelKeys<Value extends string, Area extends string>(values: readonly Value[], area: Area) {
  return Object.fromEntries(values.map((value) => [value, `mobileProductAttributes.${area}.${value}`])) as {
    [Name in Value]: `mobileProductAttributes.${Area}.${Name}`;
  };
}

function isKeyOf<Key extends string>(table: Readonly<Record<Key, unknown>>, text: string): text is Key {
  return Object.hasOwn(table, text);
}
