// One line of the draft: what it is, what stands behind it in stock, and price and quantity under the thumb.

import { type Ref, useState } from 'react';
import { addSafeIntegers, multiplySafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import { lineDisplayLabel } from '../../domain/records/names';
import { Alert } from '../../ui/Alert';
import { Badge } from '../../ui/Badge';
import { Chip } from '../../ui/Choice';
import { ItemLabel } from '../../ui/FactText';
import { IconButton } from '../../ui/IconButton';
import { TrashIcon, WarningIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { Stepper } from '../../ui/Stepper';
import { bandStyle, classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { StockChip } from '../screen/StockChip';
import { translateSalesText } from '../texts/sales-texts';
import type { SaleViewLine } from '../view-model/view-model-types';
import { LinePackSize } from './LinePackSize';
import { LinePriceEditor, type LinePriceEditorProps } from './LinePriceEditor';

/** From the quantity that a line has by then to the one that it should have. */
export type QuantityChange = (quantity: number) => number;

export interface SaleLineCardProps {
  line: SaleViewLine;
  cardRef?: Ref<HTMLElement>;
  usesDirectPriceInput: boolean;
  moneyConfig: MoneyConfig;
  canViewCosts: boolean;
  canManageProducts: boolean;
  onRemove: () => void;
  shownCart: LinePriceEditorProps['shownCart'];
  onSaveUnitPrice: LinePriceEditorProps['onSave'];
  onPriceBlockingChange: (isBlocking: boolean) => void;
  onChangeQuantity: (change: QuantityChange) => void;
  onSavePack: (piecesPerPack: number) => Promise<void>;
}

const quickCounts = [5, 10];

export function SaleLineCard({
  line,
  cardRef,
  usesDirectPriceInput,
  moneyConfig,
  canViewCosts,
  canManageProducts,
  onRemove,
  shownCart,
  onSaveUnitPrice,
  onPriceBlockingChange,
  onChangeQuantity,
  onSavePack,
}: SaleLineCardProps) {
  const { locale } = useLocale();
  const t = useText(translateSalesText);
  const item = lineDisplayLabel(line);
  const quickUnit = line.piecesPerPack === null ? 'piece' : 'pack';
  const hasMereHint = line.piecesPerPack !== null || !canManageProducts;
  return (
    <section
      ref={cardRef}
      tabIndex={-1}
      aria-label={item}
      className={classNames(bandStyle, 'px-4 pt-2 pb-3 outline-none')}
    >
      <div className="flex items-start justify-between gap-2">
        <div className="min-w-0 flex-1">
          <h3 className="text-heading">
            <ItemLabel>{line.itemLabel}</ItemLabel>
          </h3>
          <div className="mt-0.5 flex flex-wrap items-center gap-x-2 gap-y-1">
            {line.colorNote && <Badge>{line.colorNote}</Badge>}
            <StockChip tone="store" count={line.storeOnHand} locale={locale} />
            <StockChip tone="warehouse" count={line.warehouseOnHand} locale={locale} />
            {line.categoryLabel && (
              <span className="text-small text-ink-muted wrap-anywhere">{line.categoryLabel}</span>
            )}
          </div>
        </div>
        <IconButton
          label={t('sales.new.line.action.remove', { item })}
          onClick={onRemove}
          className="-mr-3 text-ink-muted"
        >
          <TrashIcon className="size-5" />
        </IconButton>
      </div>
      <div className="mt-2">
        <LinePriceEditor
          directInput={usesDirectPriceInput}
          lineLabel={item}
          unitPrice={line.finalUnitPrice}
          locale={locale}
          moneyConfig={moneyConfig}
          shownCart={shownCart}
          onSave={onSaveUnitPrice}
          onBlockingChange={onPriceBlockingChange}
        >
          {canViewCosts && (
            <div className="text-micro text-ink-muted">
              {t('sales.new.line.cost', { value: line.unitCostLabel })}
            </div>
          )}
        </LinePriceEditor>
      </div>
      <div className="mt-2 flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <Stepper
          decrease={{
            label: t('sales.new.line.quantity.action.decrease', { item }),
            onClick: () => onChangeQuantity((quantity) => Math.max(1, quantity - 1)),
          }}
          increase={{
            label: t('sales.new.line.quantity.action.increase', { item }),
            onClick: () => onChangeQuantity(addPacks(1, line.piecesPerPack)),
          }}
        >
          {line.quantityLabel}
        </Stepper>
        <Money size="heading" className="ml-auto">
          {line.lineTotalLabel}
        </Money>
      </div>
      <div className="mt-2 flex flex-wrap items-center gap-2">
        {quickCounts.map((count) => (
          <Chip
            key={count}
            compact
            aria-label={t(`sales.new.line.${quickUnit}.quickAction`, { count, item })}
            onClick={() => onChangeQuantity(addPacks(count, line.piecesPerPack))}
          >
            {t(`sales.new.line.${quickUnit}.quickLabel`, { count })}
          </Chip>
        ))}
        {line.stockWarningLabel !== null && hasMereHint ? (
          <StockHint>{line.stockWarningLabel}</StockHint>
        ) : (
          <LinePackSize
            piecesPerPack={line.piecesPerPack}
            canManageProducts={canManageProducts}
            onSave={onSavePack}
          />
        )}
      </div>
      {!hasMereHint && <StockWarning text={line.stockWarningLabel} />}
    </section>
  );
}

/** Takes the place of the pack hint, for the lines below must not move under the thumb that goes on to them. */
function StockHint({ children }: { children: string }) {
  return (
    <p
      role="status"
      className="-my-1.5 ml-auto flex flex-[1_1_8rem] items-center justify-end gap-2 text-micro font-medium text-warning"
    >
      <WarningIcon className="size-4 shrink-0" />
      {children}
    </p>
  );
}

/** Its place is kept once it was there: the buttons above it must not move under the thumb that counts. */
function StockWarning({ text }: { text: string | null }) {
  const [lastText, setLastText] = useState(text);
  if (text !== null && text !== lastText) setLastText(text);
  if (lastText === null) return null;
  return (
    <Alert tone="warning" className={classNames('mt-2', text === null && 'invisible')}>
      {text ?? lastText}
    </Alert>
  );
}

/** Goods without a pack size are counted by the piece. */
export function addPacks(count: number, piecesPerPack: number | null): QuantityChange {
  return (quantity) =>
    addSafeIntegers(
      quantity,
      multiplySafeIntegers(count, piecesPerPack ?? 1, 'Sale pack quantity'),
      'Sale quantity',
    );
}
