/*
 * Lays out one labelled figure with an optional caption, as a plain row or, when given a click
 * handler, as a button.
 */
import type { ReactNode } from 'react';
import { ButtonRow, ListRow } from '../../../ui/ListRow';
import { LoadingShimmer } from '../../../ui/loading';

export interface ReportMetricRowProps {
  label: string;
  caption?: ReactNode;
  /** Null until it is there. */
  value: ReactNode | null;
  /** Leads to the records behind the figure, once it is there. */
  onClick?: () => void;
}

export function ReportMetricRow({ label, caption, value, onClick }: ReportMetricRowProps) {
  // Only null counts as pending. A caller writing "stock && ..." passes null on while loading, and
  // a shimmer fills the place of the value.
  const isPending = value === null;
  const content = (
    <span className="flex flex-wrap items-baseline justify-between gap-x-3">
      <span className="min-w-0 flex-[1_1_8rem]">
        <span className="block text-ink">{label}</span>
        {caption && <span className="block text-small text-ink-muted">{caption}</span>}
      </span>
      <span className="ml-auto text-right font-semibold">
        {isPending ? <LoadingShimmer className="h-4 w-24 rounded-badge" /> : value}
      </span>
    </span>
  );
  // The button stays disabled until its value arrives.
  return onClick ? (
    <ButtonRow disabled={isPending} aria-busy={isPending} onClick={onClick}>
      {content}
    </ButtonRow>
  ) : (
    <ListRow>{content}</ListRow>
  );
}
