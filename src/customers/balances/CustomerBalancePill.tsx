import { Badge } from '../../ui/Badge';

export interface CustomerBalancePillProps {
  /** Above 0 the customer owes, below 0 he holds credit. */
  balance: number;
  label: string;
  compact?: boolean;
}

export function CustomerBalancePill({ balance, label, compact = false }: CustomerBalancePillProps) {
  const tone = balance > 0 ? 'debt' : balance < 0 ? 'success' : 'neutral';
  return (
    <Badge tone={tone} small={compact}>
      {label}
    </Badge>
  );
}
