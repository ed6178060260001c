import type { ProductLocationRow } from '../../../catalog/summary/product-detail-summary';
import { sumSafeIntegers } from '../../../domain/format/integers';

export interface LocationChartRow extends ProductLocationRow {
  name: string;
  /** Any CSS colour: the store's own, or one of the chart's in turn. */
  color: string;
  sharePercent: number;
  /** Of the width of the row; a few pieces still show. */
  barPercent: number;
}

const chartColors = ['chart-other', 'chart-transfer', 'chart-cash', 'chart-card', 'action-soft'].map(
  (name) => `var(--color-${name})`,
);
const minBarPercent = 8;

export function buildLocationChartRows(
  rows: readonly ProductLocationRow[],
  totalOnHand: number,
): LocationChartRow[] {
  const inPlaces = sumSafeIntegers(
    rows.map(({ quantity }) => Math.max(quantity, 0)),
    'Product location total',
  );
  const whole = Math.max(totalOnHand, inPlaces);
  const colorless = rows.filter(({ storeColor }) => storeColor === null);
  return rows.map((row) => {
    const sharePercent = row.quantity > 0 ? (row.quantity / whole) * 100 : 0;
    return {
      ...row,
      name: (row.kind === 'store' && row.storeName) || row.locationLabel,
      color: row.storeColor ?? chartColors[colorless.indexOf(row) % chartColors.length] ?? '',
      sharePercent,
      barPercent: sharePercent > 0 ? Math.max(sharePercent, minBarPercent) : 0,
    };
  });
}

export interface LocationGroup {
  kind: 'stores' | 'warehouses';
  total: number;
  /** The fullest first. */
  rows: LocationChartRow[];
}

/** Stores before warehouses; a group without places is left out. */
export function groupLocationRows(rows: readonly LocationChartRow[]): LocationGroup[] {
  const groups = [
    { kind: 'stores' as const, rows: rows.filter(({ kind }) => kind === 'store') },
    { kind: 'warehouses' as const, rows: rows.filter(({ kind }) => kind !== 'store') },
  ];
  return groups
    .filter((group) => group.rows.length > 0)
    .map((group) => ({
      kind: group.kind,
      total: sumSafeIntegers(
        group.rows.map(({ quantity }) => quantity),
        'Product location group total',
      ),
      rows: group.rows.toSorted((left, right) => right.quantity - left.quantity),
    }));
}

/** The ring that shows the shares at a glance, clockwise from the top, as a CSS background. */
export function stockShareRingFill(rows: readonly LocationChartRow[]): string {
  const muted = 'var(--color-line)';
  const segments: string[] = [];
  let end = 0;
  for (const { color, sharePercent } of rows) {
    if (sharePercent <= 0) continue;
    const start = end;
    end = Math.min(100, start + sharePercent);
    segments.push(`${color} ${start}% ${end}%`);
  }
  return `conic-gradient(${[...segments, `${muted} ${end}% 100%`].join(', ')})`;
}
