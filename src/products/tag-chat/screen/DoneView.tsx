import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { formatCount } from '../../../domain/format/numbers';
import { itemUnitForms } from '../../../domain/text/unit-forms';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { EmptyState } from '../../../ui/EmptyState';
import { CheckIcon } from '../../../ui/icons';
import { useLocale } from '../../../ui/LocaleProvider';
import { primaryButtonStyle } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';

interface DoneViewProps {
  savedCount: number;
  elapsedMs: number;
  onUndo: (() => void) | undefined;
  isUndoing: boolean;
  /** Left out while the finder is open. */
  onFindProduct: (() => void) | undefined;
  /** The open finder. */
  children: ReactNode;
}

/** Nothing in stock waits for its tags. */
export function DoneView({
  savedCount,
  elapsedMs,
  onUndo,
  isUndoing,
  onFindProduct,
  children,
}: DoneViewProps) {
  const { locale } = useLocale();
  const text = useText(translateProductAttributesText);
  return (
    <>
      <Band className="mt-2">
        <EmptyState
          icon={<CheckIcon className="size-7 text-success" />}
          title={text('mobileProductAttributes.done.title')}
          action={
            <div className="flex flex-col items-center gap-2">
              <Link to="/products" className={primaryButtonStyle}>
                {text('mobileProductAttributes.done.back')}
              </Link>
              {onUndo && (
                <Button look="text" busy={isUndoing} onClick={onUndo}>
                  {text('mobileProductAttributes.action.undo')}
                </Button>
              )}
              {onFindProduct && (
                <Button look="text" onClick={onFindProduct}>
                  {text('mobileProductAttributes.finder.startDone')}
                </Button>
              )}
            </div>
          }
        >
          {savedCount > 0
            ? text('mobileProductAttributes.done.summary', {
                count: formatCount(savedCount, locale, itemUnitForms),
                time: formatElapsed(elapsedMs),
              })
            : text('mobileProductAttributes.done.empty')}
        </EmptyState>
      </Band>
      <div className="flex-1 px-4">{children}</div>
    </>
  );
}

/** Minutes and seconds: «1:05». */
function formatElapsed(elapsedMs: number): string {
  const seconds = Math.max(Math.round(elapsedMs / 1000), 1);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
