import type { ReactNode } from 'react';
import { Chip } from '../../../ui/Choice';
import { useText } from '../../../ui/use-text';
import { type MapTextKey, translateMapText } from '../map-texts';
import {
  addRowEdit,
  deleteCellEdit,
  deleteRowEdit,
  insertCellEdit,
  type MapEdit,
  resizeCellEdit,
  splitCellEdit,
} from './map-edits';
import type { OpenCellProps } from './open-cell';

/** The shape of the open cell and of its row. */
export function ShelfTools({ cell, editor: { edits, isBusy } }: OpenCellProps) {
  const t = useText(translateMapText);
  const tool = (key: MapTextKey, edit: () => MapEdit, className?: string) => (
    <Chip disabled={isBusy} className={className} onClick={() => edits.edit(edit())}>
      {t(key)}
    </Chip>
  );
  const danger = 'not-disabled:text-danger!';
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for fields
    <div role="group" aria-label={t('warehouseMap.cell.toolsAria')}>
      <ToolGroup title="warehouseMap.cell.shelfShape" hint="warehouseMap.cell.insertHint">
        {tool('warehouseMap.cell.insertLeft', () => insertCellEdit(cell, 'left'))}
        {tool('warehouseMap.cell.split', () => splitCellEdit(cell))}
        {tool('warehouseMap.cell.insertRight', () => insertCellEdit(cell, 'right'))}
      </ToolGroup>
      <ToolGroup title="warehouseMap.cell.width" hint="warehouseMap.cell.widthHint">
        {tool('warehouseMap.cell.narrower', () => resizeCellEdit(cell, -1))}
        {tool('warehouseMap.cell.wider', () => resizeCellEdit(cell, 1))}
      </ToolGroup>
      <ToolGroup title="warehouseMap.cell.deletion" hint="warehouseMap.cell.deletionHint">
        {tool('warehouseMap.cell.delete', () => deleteCellEdit(cell), danger)}
        {tool('warehouseMap.cell.deleteRow', () => deleteRowEdit(cell), danger)}
      </ToolGroup>
      <div className="pt-3">{tool('warehouseMap.cell.duplicateRow', () => addRowEdit(cell.row))}</div>
    </div>
  );
}

function ToolGroup({ title, hint, children }: { title: MapTextKey; hint: MapTextKey; children: ReactNode }) {
  const t = useText(translateMapText);
  return (
    <div className="pt-3">
      <h4 className="text-small font-medium">{t(title)}</h4>
      <p className="text-small text-ink-muted">{t(hint)}</p>
      <div className="flex flex-wrap gap-2 pt-2">{children}</div>
    </div>
  );
}
