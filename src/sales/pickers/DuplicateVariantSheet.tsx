// The goods are in the draft already: more of them, or the same again at another price?

import { BottomSheet } from '../../ui/BottomSheet';
import { ButtonRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import type { LineAdding } from '../lines/use-line-adding';
import { translateSalesText } from '../texts/sales-texts';

/**
 * The key picks the title and description texts as well as the React key. "as const" keeps the
 * keys literal, so the text keys built from them are checked by the compiler.
 */
const choices = [
  { key: 'increment', forceNewLine: false },
  { key: 'separateLine', forceNewLine: true },
] as const;

/**
 * Holds nothing about the goods in question: they wait in the line adding, and a tap answers with
 * one flag, false for more on the existing line and true for a line of its own. Closing the sheet
 * goes through closeDuplicateChoice and makes neither choice.
 */
export function DuplicateVariantSheet({ adding }: { adding: LineAdding }) {
  const { locale } = useLocale();
  return (
    <BottomSheet
      compact
      title={translateSalesText(locale, 'sales.duplicateVariant.title')}
      description={translateSalesText(locale, 'sales.duplicateVariant.description')}
      descriptionMode="visible"
      onClose={adding.closeDuplicateChoice}
    >
      <div className="-mx-4 mt-2 divide-y divide-line border-t border-line">
        {choices.map(({ key, forceNewLine }) => (
          <ButtonRow
            key={key}
            onClick={() => adding.chooseDuplicateLine(forceNewLine)}
            className="pt-3! pb-3!"
          >
            <span className="block font-semibold">
              {translateSalesText(locale, `sales.duplicateVariant.${key}.title`)}
            </span>
            <span className="block text-small text-ink-muted">
              {translateSalesText(locale, `sales.duplicateVariant.${key}.description`)}
            </span>
          </ButtonRow>
        ))}
      </div>
    </BottomSheet>
  );
}
