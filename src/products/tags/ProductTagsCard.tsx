// What the shop knows about a product: its season, its type, its tags. The owner takes a wrong one away with a tap.
import { Link, useLocation } from 'react-router';
import {
  attributeGroupLabelKeys,
  attributeValueLabel,
  attributeValuesLabel,
} from '../../catalog/attributes/attribute-labels';
import type { AttributeValueRef } from '../../catalog/attributes/product-attributes';
import { translateProductAttributesText } from '../../catalog/attributes/product-attributes-texts';
import { buildTagChatLink } from '../../catalog/attributes/tag-chat-link';
import type { Product } from '../../domain/records/products';
import { Band } from '../../ui/Band';
import { Chip } from '../../ui/Choice';
import { textButtonStyle } from '../../ui/styles';
import { type Text, useText } from '../../ui/use-text';
import { productTagRows, type TagRow } from './product-tag-rows';
import { useTagRemoval } from './use-tag-removal';

type AttributesText = Text<Parameters<typeof translateProductAttributesText>[1]>;

export function ProductTagsCard({ product, canEdit }: { product: Product; canEdit: boolean }) {
  const text = useText(translateProductAttributesText);
  const { pathname, search, state } = useLocation();
  const { isGoing, remove, dismissNotice } = useTagRemoval(product.id);
  const rows = productTagRows(product);
  if (!canEdit && rows.length === 0) return null;
  const toChat = buildTagChatLink(product.id, { pathname, search, state });
  return (
    <Band
      title={text('mobileProductAttributes.productCard.title')}
      action={
        canEdit && (
          <Link
            to={toChat.to}
            state={toChat.state}
            // It would lie over the answers there.
            onClick={dismissNotice}
            className={textButtonStyle}
          >
            {text(`mobileProductAttributes.productCard.${product.tagsConfirmedAt ? 'edit' : 'tag'}`)}
          </Link>
        )
      }
    >
      {rows.length > 0 && (
        <dl className="grid grid-cols-[fit-content(40%)_minmax(0,1fr)] gap-x-4 gap-y-2 px-4 pb-3">
          {rows.map((row) => (
            <div key={row.group} className="contents">
              <dt className="pt-2 text-small text-ink-muted">
                {row.group === 'other'
                  ? text('mobileProductAttributes.productCard.other')
                  : text(attributeGroupLabelKeys[row.group])}
              </dt>
              {canEdit ? (
                <dd className="flex flex-wrap gap-2">
                  {chipsOf(row).map((chip) => {
                    const value = attributeValueLabel(text, chip.group, chip.value);
                    return (
                      <Chip
                        key={`${chip.group}:${chip.value}`}
                        removable
                        disabled={isGoing(chip)}
                        aria-label={text('mobileProductAttributes.productCard.remove', { value })}
                        onClick={() => void remove(chip, value)}
                        className="max-w-full wrap-anywhere"
                      >
                        {value}
                      </Chip>
                    );
                  })}
                </dd>
              ) : (
                <dd className="pt-1.5">{rowText(row, text)}</dd>
              )}
            </div>
          ))}
        </dl>
      )}
      {!product.tagsConfirmedAt && (
        <p className="px-4 pb-3 text-small text-ink-muted">
          {text('mobileProductAttributes.productCard.notConfirmed')}
        </p>
      )}
    </Band>
  );
}

function chipsOf({ group, values, sizeGroup }: TagRow): AttributeValueRef[] {
  const chips: AttributeValueRef[] = values.map((value) => ({ group, value }));
  return sizeGroup === null ? chips : [...chips, { group: 'sizeGroup', value: sizeGroup }];
}

function rowText({ group, values, sizeGroup }: TagRow, text: AttributesText): string {
  const label = attributeValuesLabel(text, group, values);
  return sizeGroup === null
    ? label
    : text('mobileProductAttributes.summary.sizeWithGroup', { sizes: label, group: sizeGroup });
}
