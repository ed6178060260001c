// What came of a line, what was missing and what was set right later.
import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatDayKey } from '../../domain/format/dates';
import { formatMoneyAmount } from '../../domain/format/money';
import { type CountForms, formatCount } from '../../domain/format/numbers';
import type { PurchaseReceipt } from '../../domain/records/procurement';
import { shownNote } from '../../domain/text/own-notes';
import { isNotVoided } from '../../store/record-lists';
import { Button } from '../../ui/Button';
import { Fold } from '../../ui/Fold';
import { useLocale } from '../../ui/LocaleProvider';
import { MoneyText } from '../../ui/Money';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchaseLinePartProps } from './model/purchase-sheet';
import {
  correctionTexts,
  correctionUnitForms,
  piecesText,
  receiptUnitForms,
  shortageUnitForms,
} from './model/wording';

export function LineHistory({ row, view, onOpen }: PurchaseLinePartProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const { receipts, shortages, corrections } = row;
  const counts: [readonly unknown[], CountForms][] = [
    [receipts, receiptUnitForms],
    [shortages, shortageUnitForms],
    [corrections, correctionUnitForms],
  ];
  return (
    <Fold
      title={t('mobilePurchaseDetail.history.title')}
      summary={counts
        .filter(([records]) => records.length > 0)
        .map(([records, forms]) => formatCount(records.length, locale, forms))
        .join(' · ')}
    >
      <div className="pb-2">
        <HistoryGroup title={t('mobilePurchaseDetail.history.receipts')}>
          {receipts.map((receipt) => (
            <ReceiptEntry key={receipt.id} receipt={receipt} isLocked={view.isSyncBlocked} onOpen={onOpen} />
          ))}
        </HistoryGroup>
        <HistoryGroup title={t('mobilePurchaseDetail.history.shortages')}>
          {shortages.map(({ id, dayKey, quantityPieces, note }) => (
            <li key={id} className="px-4 pt-1">
              <p className="font-medium text-danger wrap-anywhere">
                {withNote(
                  t('mobilePurchaseDetail.history.shortageRow', {
                    date: formatDayKey(dayKey, locale),
                    quantity: piecesText(quantityPieces, locale),
                  }),
                  note,
                )}
              </p>
              <UndoButton
                disabled={view.isSyncBlocked}
                onClick={() => onOpen({ name: 'confirm', target: { kind: 'shortage', shortageId: id } })}
              >
                {t('mobilePurchaseDetail.confirm.deleteShortage')}
              </UndoButton>
            </li>
          ))}
        </HistoryGroup>
        <HistoryGroup title={t('mobilePurchaseDetail.history.corrections')}>
          {corrections.map((correction) => (
            <li key={correction.id} className="px-4 py-1 wrap-anywhere">
              <MoneyText>
                {withNote(
                  [
                    `${formatDayKey(correction.dayKey, locale)} · ${t('mobilePurchaseDetail.history.correction')}`,
                    ...correctionTexts(correction, view.supplierCurrency, locale),
                  ].join(' '),
                  shownNote(correction.note, locale),
                )}
              </MoneyText>
            </li>
          ))}
        </HistoryGroup>
      </div>
    </Fold>
  );
}

const withNote = (text: string, note: string | null) => (note ? `${text} · ${note}` : text);

function HistoryGroup({ title, children }: { title: string; children: readonly ReactNode[] }) {
  if (children.length === 0) return null;
  return (
    <>
      <h4 className="px-4 pt-1 text-small text-ink-muted">{title}</h4>
      <ul>{children}</ul>
    </>
  );
}

interface ReceiptEntryProps extends Pick<PurchaseLinePartProps, 'onOpen'> {
  receipt: PurchaseReceipt;
  isLocked: boolean;
}

function ReceiptEntry({ receipt, isLocked, onOpen }: ReceiptEntryProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const isActive = isNotVoided(receipt);
  const date = formatDayKey(receipt.receivedDayKey, locale);
  const quantity = piecesText(receipt.receivedQuantityPieces, locale);
  const cost = formatMoneyAmount(receipt.finalUnitCostUzs, locale);
  return (
    // The way to the details is as large as the row; the way back lies over it.
    <li className="relative px-4 pt-1">
      <p className={classNames('font-medium', isActive ? 'text-success' : 'text-ink-muted line-through')}>
        {t('mobilePurchaseDetail.history.receiptRow', { date, quantity, cost })}
        {!isActive && ` · ${t('mobilePurchaseDetail.history.voided')}`}
      </p>
      <div className="-mt-2 flex flex-wrap justify-between gap-x-3">
        <Button
          look="text"
          aria-label={t('mobilePurchaseDetail.history.receiptAria', { date, quantity })}
          onClick={() => onOpen({ name: 'receipt', receiptId: receipt.id })}
          className="static! scale-none! text-small! after:absolute after:inset-0 active:after:bg-ink/5"
        >
          {t('mobilePurchaseDetail.history.allDetails')}
          <ArrowRight className="-ml-1 size-4" />
        </Button>
        {isActive && (
          <UndoButton
            disabled={isLocked}
            onClick={() => onOpen({ name: 'confirm', target: { kind: 'receipt', receiptId: receipt.id } })}
          >
            {t('mobilePurchaseDetail.history.void')}
          </UndoButton>
        )}
      </div>
    </li>
  );
}

interface UndoButtonProps {
  disabled: boolean;
  onClick: () => void;
  children: string;
}

function UndoButton(button: UndoButtonProps) {
  return (
    <div className="z-1 ml-auto w-fit">
      <Button look="text" isDanger {...button} className="text-small!" />
    </div>
  );
}
