/*
 * Maps the badge tone "good" to success and every other tone to danger.
 */
import { Badge } from '../../../ui/Badge';
import type { DeltaBadge } from './report-figures';

export function DeltaPill({ badge: { tone, label } }: { badge: DeltaBadge }) {
  return (
    <Badge small tone={tone === 'good' ? 'success' : 'danger'}>
      {label}
    </Badge>
  );
}
