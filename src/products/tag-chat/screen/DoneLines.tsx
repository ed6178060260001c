import { attributeValuesLabel } from '../../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { CheckIcon } from '../../../ui/icons';
import { useText } from '../../../ui/use-text';
import { doneLineGroups } from '../rules/answer-choices';
import { answerValues, isAnswerEmpty } from '../rules/answers';
import type { SavedTagging } from '../session/visit';

const shownCount = 3;

/** The last products that were saved. */
export function DoneLines({ saved }: { saved: readonly SavedTagging[] }) {
  const text = useText(translateProductAttributesText);
  if (saved.length === 0) return null;
  return (
    <ul className="border-b border-line bg-surface px-4 py-2 text-small">
      {saved.slice(-shownCount).map(({ entry: { product }, answers }) => (
        <li key={product.id} className="flex items-start gap-2">
          <CheckIcon className="mt-0.5 size-4 text-success" />
          <span className="min-w-0">
            <span className="font-medium">{product.modelName}</span>{' '}
            <span className="text-ink-muted">
              {doneLineGroups
                .filter((group) => !isAnswerEmpty(answers, group))
                .map((group) => attributeValuesLabel(text, group, answerValues(answers, group)))
                .join(' · ')}
            </span>
          </span>
        </li>
      ))}
    </ul>
  );
}
