// Shares of a whole as one bar. It only draws what the figures beside it say, so a screen reader passes it by.
import { classNames } from './styles';

const colors = {
  cash: 'bg-chart-cash',
  card: 'bg-chart-card',
  transfer: 'bg-chart-transfer',
  other: 'bg-chart-other',
  warning: 'bg-warning',
  action: 'bg-action',
  quiet: 'bg-action-soft',
  stockIn: 'bg-stock-in',
  stockOut: 'bg-stock-out',
  stockFlat: 'bg-stock-flat',
};

export interface ShareBarProps {
  /** Each share is a part of 1; what they leave is still to come. */
  parts: readonly { color: keyof typeof colors; share: number }[];
  className?: string;
}

export function ShareBar({ parts, className }: ShareBarProps) {
  return (
    <div
      aria-hidden="true"
      className={classNames('flex h-1.5 gap-0.5 overflow-hidden rounded-full bg-sunken', className)}
    >
      {parts
        .filter(({ share }) => share > 0)
        .map(({ color, share }) => (
          <span key={color} className={colors[color]} style={{ width: `${Math.min(share, 1) * 100}%` }} />
        ))}
    </div>
  );
}
