// What has run out or is about to, in all of the catalogue; what will not come back goes into the archive from here.
import { type MouseEvent, useId } from 'react';
import type { StockAlertRow } from '../../accounting/report/stock-alerts';
import { formatNumber, formatSignedCount } from '../../domain/format/numbers';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { Alert } from '../../ui/Alert';
import { BandHeading } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { LinkRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { translateProductsText } from './product-list-texts';
import { archivedLabel, type VariantArchive } from './use-variant-archive';

interface AlertRowsProps {
  detailSearch: string;
  returnState: object;
  onOpen: (event: MouseEvent) => void;
  canManageProducts: boolean;
  archive: VariantArchive;
}

export interface StockAlertsSheetProps extends AlertRowsProps {
  outOfStock: readonly StockAlertRow[];
  lowStock: readonly StockAlertRow[];
  onClose: () => void;
}

export function StockAlertsSheet({ outOfStock, lowStock, onClose, ...rows }: StockAlertsSheetProps) {
  const text = useText(translateProductsText);
  return (
    <BottomSheet
      fullScreen
      title={text('mobileProducts.alerts.title')}
      description={text('mobileProducts.alerts.description')}
      onClose={onClose}
    >
      {rows.archive.hasFailed && (
        <Alert className="mb-3">{text('mobileProducts.screen.archiveFailed')}</Alert>
      )}
      <StockAlertSection
        {...rows}
        title={text('mobileProducts.alerts.out.title')}
        emptyMessage={text('mobileProducts.alerts.out.empty')}
        tone="danger"
        rows={outOfStock}
      />
      <StockAlertSection
        {...rows}
        title={text('mobileProducts.alerts.low.title')}
        emptyMessage={text('mobileProducts.alerts.low.empty')}
        tone="warning"
        rows={lowStock}
      />
    </BottomSheet>
  );
}

const rowHeight = 59;
const alertTones = { danger: 'text-danger', warning: 'text-warning' };

interface StockAlertSectionProps extends AlertRowsProps {
  title: string;
  emptyMessage: string;
  tone: keyof typeof alertTones;
  rows: readonly StockAlertRow[];
}

function StockAlertSection({ title, emptyMessage, tone, rows, ...rowProps }: StockAlertSectionProps) {
  const { locale } = useLocale();
  const headingId = useId();
  return (
    <section aria-labelledby={headingId} className="not-last:mb-4">
      <div className="-mx-4">
        <BandHeading id={headingId} level={3} note={formatNumber(rows.length, locale)}>
          {title}
        </BandHeading>
      </div>
      {rows.length === 0 && <p className="text-ink-muted">{emptyMessage}</p>}
      <VirtualRows
        items={rows}
        keyOf={({ variantId }) => variantId}
        estimateHeight={() => rowHeight}
        resetKey=""
      >
        {(row) => <AlertRow {...rowProps} row={row} tone={tone} />}
      </VirtualRows>
    </section>
  );
}

function AlertRow({
  row,
  tone,
  detailSearch,
  returnState,
  onOpen,
  canManageProducts,
  archive,
}: AlertRowsProps & { row: StockAlertRow; tone: keyof typeof alertTones }) {
  const { locale } = useLocale();
  const text = useText(translateProductsText);
  const { productId, variantId, productLabel, variantLabel, onHand } = row;
  return (
    <div className="flex items-center border-t border-line">
      <LinkRow
        to={{ pathname: `/products/${productId}`, search: detailSearch }}
        state={returnState}
        onClick={onOpen}
        className="min-w-0 flex-1"
      >
        <RowLine
          end={
            <span className={classNames('font-semibold', alertTones[tone])}>
              {formatSignedCount(onHand, locale, pieceUnitForms)}
            </span>
          }
        >
          {productLabel}
        </RowLine>
        {variantLabel && <RowLine quiet>{variantLabel}</RowLine>}
      </LinkRow>
      {canManageProducts && onHand === 0 && (
        <Button
          look="secondary"
          compact
          // Named by its goods: a second tap in a hurry must not archive what moves up into their place.
          aria-label={`${text('mobileProducts.card.archive')}: ${archivedLabel(row)}`}
          busy={archive.runningIds.has(variantId)}
          busyLabel={text('mobileProducts.card.archiving')}
          onClick={() => archive.put(row)}
          className="mr-4 shrink-0"
        >
          {text('mobileProducts.card.archive')}
        </Button>
      )}
    </div>
  );
}
