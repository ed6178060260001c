import { Move } from 'lucide-react';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { Button } from '../../../ui/Button';
import { FactText } from '../../../ui/FactText';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { startCellDrag } from '../grid/use-cell-gestures';
import { translateMapText } from '../map-texts';
import { removeProductEdit } from './map-edits';
import { noOpenCell } from './map-view';
import { type OpenCellProps, onHandHere } from './open-cell';

export function ShelfProducts({ cell, editor }: OpenCellProps) {
  const t = useText(translateMapText);
  const { canEditContents, isMobilePlacement } = editor;
  if (cell.variantIds.length === 0) {
    const hint = isMobilePlacement
      ? 'warehouseMap.cell.noProductsFinder'
      : 'warehouseMap.cell.noProductsEditor';
    return (
      <p className="py-3 text-ink-muted">{t(canEditContents ? hint : 'warehouseMap.cell.emptyPlace')}</p>
    );
  }
  return (
    <ul className="-mx-4 mt-3 divide-y divide-line border-t border-line">
      {cell.variantIds.map((variantId) => (
        <ShelfProduct key={variantId} variantId={variantId} cell={cell} editor={editor} />
      ))}
    </ul>
  );
}

function ShelfProduct({ variantId, cell, editor }: OpenCellProps & { variantId: string }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const { canEditContents, isFinder, isBusy, data, shown, edits, startProductMove } = editor;
  const product = data.namedProduct(variantId);
  const onHand = onHandHere(editor, variantId);
  const placeCount = data.placementStats.countByVariantId.get(variantId) ?? 0;
  const facts = [
    data.productByVariantId.get(variantId)?.metaLabel,
    onHand !== null &&
      t('warehouseMap.stock.accounting', { pieces: formatCount(onHand, locale, pieceUnitForms) }),
    placeCount > 1 && t('warehouseMap.stock.mapPlaceCount', { count: formatNumber(placeCount, locale) }),
  ].filter(Boolean);
  return (
    <li className="px-4 py-2">
      <div className="font-semibold">{product.label(locale)}</div>
      <div className="text-small text-ink-muted">
        <FactText>{facts.join(' · ')}</FactText>
      </div>
      {canEditContents && (
        <div className="flex flex-wrap gap-x-6">
          <Button
            look="text"
            icon={<Move className="size-5" />}
            disabled={isBusy}
            draggable
            onDragStart={(event) => startCellDrag(event, startProductMove(variantId, cell))}
            onClick={() => {
              startProductMove(variantId, cell);
              shown.update(noOpenCell);
            }}
          >
            {t(isFinder ? 'warehouseMap.cell.changePlace' : 'warehouseMap.cell.move')}
          </Button>
          <Button look="text" disabled={isBusy} onClick={() => edits.edit(removeProductEdit(cell, product))}>
            {t(isFinder ? 'warehouseMap.cell.removeFromMap' : 'warehouseMap.cell.remove')}
          </Button>
        </div>
      )}
    </li>
  );
}
