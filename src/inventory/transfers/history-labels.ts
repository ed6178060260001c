import { formatFinalizedBy, type StaffNameDirectory } from '../../accounting/ledger/finalizer';
import { formatDate, formatTime } from '../../domain/format/dates';
import type { TransferDraft, TransferDraftLineStatus } from '../../domain/records/transfer-drafts';
import type { UiLocale } from '../../domain/text/translate';
import { translateTransferText } from './transfer-texts';

export function transferDraftHistoryLabel(
  { status, completedAt, updatedAt }: Pick<TransferDraft, 'status' | 'completedAt' | 'updatedAt'>,
  locale: UiLocale,
): string {
  const time = completedAt ?? updatedAt;
  const timestamp = `${formatDate(time, locale)} | ${formatTime(time)}`;
  return status === 'draft'
    ? timestamp
    : translateTransferText(locale, `mobileProducts.transferDraft.history.${status}`, { timestamp });
}

const lineStatusKeys = {
  missing: 'missing',
  short: 'partial',
  picked: 'picked',
  planned: 'planned',
} as const;

export function transferLineHistoryStatusLabel(status: TransferDraftLineStatus, locale: UiLocale): string {
  const key = `mobileProducts.transferDraft.history.status.${lineStatusKeys[status]}` as const;
  return translateTransferText(locale, key);
}

/** Null where nobody is on record, as in the demo. */
export function transferDraftCompleterLabel(
  draft: TransferDraft,
  staff: StaffNameDirectory,
  locale: UiLocale,
): string | null {
  const { completedByUsername: username, completedByRole: role } = draft;
  if (!username || !role) return null;
  return formatFinalizedBy(
    {
      finalizedByUserId: draft.completedByUserId ?? null,
      finalizedByMembershipId: draft.completedByMembershipId ?? null,
      finalizedByUsername: username,
      finalizedByRole: role,
    },
    staff,
    locale,
  );
}
