import { useEffect, useEffectEvent, useState } from 'react';
import type { SaleType } from '../../domain/records/sales';
import { Choice } from '../../ui/Choice';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export type SaleOperation = 'sale' | 'expense' | 'return';

export interface OperationSwitchProps {
  value: SaleOperation;
  canCreateExpenses: boolean;
  saleInteractionDisabled: boolean;
  onChange: (operation: SaleOperation) => void;
}

export function OperationSwitch({
  value,
  canCreateExpenses,
  saleInteractionDisabled,
  onChange,
}: OperationSwitchProps) {
  const t = useText(translateSalesText);
  /** Tapped while a draft loads, it is meant for that draft. */
  const [awaited, setAwaited] = useState<SaleOperation | null>(null);
  const change = useEffectEvent(onChange);
  useEffect(() => {
    if (saleInteractionDisabled || awaited === null) return;
    setAwaited(null);
    change(awaited);
  }, [saleInteractionDisabled, awaited]);
  const operations: SaleOperation[] = canCreateExpenses ? ['sale', 'expense', 'return'] : ['sale', 'return'];
  return (
    <div className="px-4 py-2">
      <Choice
        label={t('sales.new.operation.label')}
        options={operations.map((operation) => ({
          value: operation,
          label: t(`sales.new.operation.${operation}`),
        }))}
        value={awaited ?? value}
        // Not disabled while a draft loads: that takes a moment, and the whole switch would flicker.
        onChange={(operation) => {
          const mayChange = operation === 'expense' || !saleInteractionDisabled;
          setAwaited(mayChange ? null : operation);
          if (mayChange) onChange(operation);
        }}
      />
    </div>
  );
}

export interface SaleTypeToggleProps {
  saleType: SaleType;
  onSelect: (saleType: SaleType) => void;
}

export function SaleTypeToggle({ saleType, onSelect }: SaleTypeToggleProps) {
  const t = useText(translateSalesText);
  const label = t('sales.new.saleType.label');
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1 py-1.5 pr-4 pl-4">
      <span aria-hidden="true" className="text-ink-muted">
        {label}
      </span>
      <Choice
        label={label}
        options={[
          { value: 'wholesale', label: t('sales.type.wholesale') },
          { value: 'retail', label: t('sales.type.retail') },
        ]}
        value={saleType}
        onChange={onSelect}
        className="ml-auto min-w-[min(13rem,100%)] flex-[0_1_13rem]"
      />
    </div>
  );
}
