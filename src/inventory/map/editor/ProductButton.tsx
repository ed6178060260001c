import { FactText } from '../../../ui/FactText';
import { PlusIcon } from '../../../ui/icons';
import { ButtonRow } from '../../../ui/ListRow';

export interface ProductButtonProps {
  label: string;
  /** In the second line; what is null is left out. */
  facts: readonly (string | null)[];
  disabled: boolean;
  onClick: () => void;
}

/** A tap adds the product at once and leads nowhere, so the row ends in a plus. */
export function ProductButton({ label, facts, disabled, onClick }: ProductButtonProps) {
  return (
    <ButtonRow chevron="none" disabled={disabled} onClick={onClick} className="border-t border-line">
      <span className="flex items-center gap-3">
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">{label}</span>
          <span className="block text-small text-ink-muted">
            <FactText>{facts.filter((fact) => fact !== null).join(' · ')}</FactText>
          </span>
        </span>
        <PlusIcon className="size-5 text-action-ink" />
      </span>
    </ButtonRow>
  );
}
