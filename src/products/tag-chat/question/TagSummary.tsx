// All that is known about the product, before it is saved.
import { useId } from 'react';
import { attributeGroupLabelKeys, attributeValuesLabel } from '../../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { Button } from '../../../ui/Button';
import { ButtonRow } from '../../../ui/ListRow';
import { useText } from '../../../ui/use-text';
import type { TagChatAction } from '../rules/actions';
import { answerReasonText, type ChatText, capitalized } from '../talk/chat-texts';
import type { SummaryRowView, SummaryView } from './question-view';

/**
 * The summary holds no answers of its own: what it shows comes in through view, and what is tapped
 * goes out through the callbacks.
 */
interface TagSummaryProps {
  view: SummaryView;
  onAction: (action: TagChatAction) => void;
  /**
   * Kept apart from onAction, since this tap is handled by the parent and is not sent as a
   * TagChatAction.
   */
  onOtherProduct: () => void;
}

/**
 * Rows appear in the order in which the view lists them, and the group serves as key, so a group
 * may occur only once. While saving is true the rows and the postpone button are disabled and the
 * save button shows its busy label.
 */
export function TagSummary({ view: { rows, saving }, onAction, onOtherProduct }: TagSummaryProps) {
  const text = useText(translateProductAttributesText);
  // Links the section to its heading for screen readers; useId keeps the id unique when several
  // summaries stand on one page.
  const titleId = useId();
  return (
    <>
      <section aria-labelledby={titleId} className="-mx-4 bg-surface sm:mx-0 sm:rounded-toast">
        <div className="px-4 pt-3 pb-1">
          <h3 id={titleId} className="text-title">
            {text('mobileProductAttributes.summary.title')}
          </h3>
          <p className="text-small text-ink-muted">{text('mobileProductAttributes.summary.footnote')}</p>
        </div>
        <div className="divide-y divide-line">
          {rows.map((row) => (
            <SummaryRow
              key={row.group}
              row={row}
              disabled={saving}
              onEdit={() => onAction({ type: 'edit', group: row.group })}
            />
          ))}
        </div>
        <div className="flex flex-wrap gap-2 border-t border-line px-4 py-3 *:flex-[1_1_8rem]">
          <Button look="secondary" disabled={saving} onClick={() => onAction({ type: 'postpone' })}>
            {text('mobileProductAttributes.summary.later')}
          </Button>
          <Button
            busy={saving}
            busyLabel={text('mobileProductAttributes.summary.saving')}
            onClick={() => onAction({ type: 'save' })}
          >
            {text('mobileProductAttributes.summary.save')}
          </Button>
        </div>
      </section>
      <Button look="text" className="mt-1" onClick={onOtherProduct}>
        {text('mobileProductAttributes.finder.start')}
      </Button>
    </>
  );
}

interface SummaryRowProps {
  row: SummaryRowView;
  disabled: boolean;
  /**
   * Takes no argument, because the parent has already bound the group of this row.
   */
  onEdit: () => void;
}

/**
 * The whole row is one button, so the edit label at its end is plain text and not a second button.
 */
function SummaryRow({ row, disabled, onEdit }: SummaryRowProps) {
  const text = useText(translateProductAttributesText);
  const { group, values, reason } = row;
  return (
    <ButtonRow chevron="none" disabled={disabled} onClick={onEdit}>
      <span className="flex flex-wrap items-baseline gap-x-3">
        <span className="w-20 text-small text-ink-muted">{text(attributeGroupLabelKeys[group])}</span>
        <span className="min-w-0 flex-[1_1_8rem]">
          <span className={values.length > 0 ? 'font-medium' : 'text-ink-faint'}>
            {capitalized(valuesText(row, text))}
          </span>
          {reason && (
            <span className="block text-small text-ink-muted">{answerReasonText(text, reason)}</span>
          )}
        </span>
        <span className="ml-auto font-medium text-action-ink">
          {text('mobileProductAttributes.summary.edit')}
        </span>
      </span>
    </ButtonRow>
  );
}

/**
 * A size group is named only together with sizes. With values ['50', '52'] and sizeGroup 'ботал'
 * both go into one phrase; with no values the plain label is used, even if a size group is known.
 */
function valuesText({ group, values, sizeGroup }: SummaryRowView, text: ChatText): string {
  const label = attributeValuesLabel(text, group, values);
  return sizeGroup !== null && values.length > 0
    ? text('mobileProductAttributes.summary.sizeWithGroup', { sizes: label, group: sizeGroup })
    : label;
}
