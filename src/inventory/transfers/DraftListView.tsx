/*
 * Lists the open transfer drafts, with those the server refused on top, and puts the history below
 * when there is any. Each row works out its totals from the draft's lines and hands the draft to
 * `sheet` when pressed. A warning comes first while the store is unconfirmed. The drafts arrive as
 * props, and `sheet` supplies the actions and the busy state.
 */
import { ClipboardList } from 'lucide-react';
import { formatNumber } from '../../domain/format/numbers';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { Alert } from '../../ui/Alert';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { EmptyState } from '../../ui/EmptyState';
import { ButtonRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { TransferHistory } from './TransferHistory';
import { formatPieces, transferDraftMovedTotal, transferDraftPlannedTotal } from './transfer-quantities';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';
import type { TransferSheet } from './use-transfer-sheet';

export function DraftListView({ sheet, ...props }: TransferDraftSheetProps & { sheet: TransferSheet }) {
  const t = useText(translateTransferText);
  const { drafts, refusedDrafts, currentStoreLabel } = props;
  // The empty message counts refused and ordinary drafts but not the history, so it can stand
  // above a filled history. The two kinds are mapped as separate arrays, which keeps their React
  // keys apart even if a draft occurs in both with the same id. `TransferHistory` gets the
  // remaining props without `sheet`, which was split off in the signature.
  return (
    <>
      <Band divided>
        {sheet.isStoreUnconfirmed && (
          <div className="px-4 py-3">
            <Alert tone="warning">
              {t('mobileProducts.transferDraft.store.unconfirmed', {
                store:
                  currentStoreLabel === null
                    ? t('mobileProducts.transferDraft.store.default')
                    : `«${currentStoreLabel}»`,
              })}
            </Alert>
          </div>
        )}
        {drafts.length + refusedDrafts.length === 0 && (
          <EmptyState icon={<ClipboardList className="size-7" />}>
            {t('mobileProducts.transferDraft.drafts.empty')}
          </EmptyState>
        )}
        {refusedDrafts.map((draft) => (
          <OpenDraftRow key={draft.id} draft={draft} sheet={sheet} isRefused />
        ))}
        {drafts.map((draft) => (
          <OpenDraftRow key={draft.id} draft={draft} sheet={sheet} />
        ))}
      </Band>
      {props.historyDrafts.length > 0 && <TransferHistory {...props} />}
    </>
  );
}

interface OpenDraftRowProps {
  draft: TransferDraft;
  sheet: TransferSheet;
  /** Holds what the server did not take; opened, it is a list of its own. */
  isRefused?: boolean;
}

function OpenDraftRow({ draft, sheet, isRefused = false }: OpenDraftRowProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  // Either total can be null, which is shown as an error and not as 0.
  const planned = transferDraftPlannedTotal(draft);
  const moved = transferDraftMovedTotal(draft);
  // The badge turns red for a refused draft or when either total is null, and this check also
  // guarantees a number for `formatPieces`. The lower line tests `planned` alone. A refused draft
  // with 40 planned therefore has a red badge and still shows its 40 pieces, while an ordinary one
  // with 40 planned and 15 moved shows 15 in the badge and 40 below.
  const hasFailed = isRefused || planned === null || moved === null;
  // Refused drafts must go through `openRefused`, as `open` is the path for ordinary ones. Rows
  // are locked while the sheet is busy, so no other draft can be opened from here in the middle of
  // an action.
  return (
    <ButtonRow
      disabled={sheet.isBusy}
      onClick={() => (isRefused ? sheet.openRefused(draft) : sheet.open(draft))}
    >
      <RowLine
        end={
          <Badge tone={hasFailed ? 'danger' : 'neutral'}>
            {hasFailed ? t('mobileProducts.transferDraft.error.short') : formatPieces(moved, locale)}
          </Badge>
        }
      >
        {draft.title}
      </RowLine>
      <RowLine quiet>
        {planned === null
          ? t('mobileProducts.transferDraft.drafts.quantityError')
          : t('mobileProducts.transferDraft.drafts.summary', {
              count: formatNumber(draft.lines.length, locale),
              quantity: formatPieces(planned, locale),
            })}
      </RowLine>
    </ButtonRow>
  );
}
