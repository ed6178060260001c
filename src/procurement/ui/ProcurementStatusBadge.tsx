// How far a line, a purchase or a cargo has come, the same words and colours wherever it is said.
import { Badge, type BadgeProps } from '../../ui/Badge';
import { useText } from '../../ui/use-text';
import type { PurchaseLineStatus, PurchaseStatus } from '../rules/statuses';
import { type ProcurementTextKey, translateProcurementText } from './procurement-texts';

export type ProcurementStatus = PurchaseLineStatus | PurchaseStatus;

interface StatusStyle {
  tone: NonNullable<BadgeProps['tone']>;
  key: ProcurementTextKey;
}

export const procurementStatusStyles: Readonly<Record<ProcurementStatus, StatusStyle>> = {
  pending: { tone: 'warning', key: 'mobileProcurement.status.pending' },
  partial: { tone: 'info', key: 'mobileProcurement.status.partial' },
  received: { tone: 'success', key: 'mobileProcurement.status.received' },
  'closed-shortage': { tone: 'danger', key: 'mobileProcurement.status.closedShortage' },
  'in-transit': { tone: 'warning', key: 'mobileProcurement.status.inTransit' },
  'partially-received': { tone: 'info', key: 'mobileProcurement.status.partiallyReceived' },
  closed: { tone: 'neutral', key: 'mobileProcurement.status.closed' },
};

export interface ProcurementStatusBadgeProps {
  status: ProcurementStatus;
  /** The small form, for rows. */
  compact?: boolean;
}

export function ProcurementStatusBadge({ status, compact = false }: ProcurementStatusBadgeProps) {
  const t = useText(translateProcurementText);
  const { tone, key } = procurementStatusStyles[status];
  return (
    <Badge small={compact} tone={tone}>
      {t(key)}
    </Badge>
  );
}
