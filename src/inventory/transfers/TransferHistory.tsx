import { useMemo, useState } from 'react';
import { buildStaffNameDirectory } from '../../accounting/ledger/finalizer';
import { formatNumber } from '../../domain/format/numbers';
import type { TransferDraft, TransferDraftLine } from '../../domain/records/transfer-drafts';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { Disclosure } from '../../ui/Disclosure';
import { ArrowRightIcon } from '../../ui/icons';
import { ButtonRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { SelectField } from '../../ui/SelectField';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import {
  transferDraftCompleterLabel,
  transferDraftHistoryLabel,
  transferLineHistoryStatusLabel,
} from './history-labels';
import {
  formatPacksAndPieces,
  formatPieces,
  transferDraftMovedTotal,
  transferDraftPlannedTotal,
  transferLineShownQuantity,
} from './transfer-quantities';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';

const transferHistoryPageSize = 12;
const firstHistoryLines = 8;
const everyStore = '';
const unassignedStore = 'unassigned';

type HistoryProps = Pick<
  TransferDraftSheetProps,
  'historyDrafts' | 'historyStores' | 'historyLocations' | 'historyStaffProfiles' | 'lineLabels'
>;

export function TransferHistory(props: HistoryProps) {
  const { historyDrafts, historyStores, historyLocations, historyStaffProfiles, lineLabels } = props;
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const [chosenStore, setChosenStore] = useState(everyStore);
  const [limit, setLimit] = useState(transferHistoryPageSize);

  const storeNames = new Map(historyStores?.map(({ id, name }) => [id, name]));
  const storeOf = ({ storeId }: TransferDraft) =>
    storeId !== null && storeNames.has(storeId) ? storeId : unassignedStore;
  const found = historyDrafts.filter((draft) => chosenStore === everyStore || storeOf(draft) === chosenStore);
  const hasUnassigned = historyDrafts.some((draft) => storeOf(draft) === unassignedStore);
  const names = useMemo(
    () => ({
      staff: buildStaffNameDirectory(historyStaffProfiles),
      locations: new Map(historyLocations.map(({ id, label }) => [id, label])),
      goods: new Map(lineLabels.map((label) => [label.variantId, label])),
    }),
    [historyStaffProfiles, historyLocations, lineLabels],
  );
  const unassignedLabel = t('mobileProducts.transferDraft.history.unassignedStore');
  const more = Math.min(found.length - limit, transferHistoryPageSize);
  return (
    <Disclosure
      title={t('mobileProducts.transferDraft.history.title')}
      badge={formatNumber(found.length, locale)}
      headingLevel={2}
    >
      <div className="divide-y divide-line border-t border-line">
        {historyStores && (historyStores.length > 1 || (hasUnassigned && historyStores.length > 0)) && (
          <SelectField
            label={t('mobileProducts.transferDraft.history.store')}
            labelAt="hidden"
            options={[
              { value: everyStore, label: t('mobileProducts.transferDraft.history.allStores') },
              ...historyStores.map(({ id, name }) => ({ value: id, label: name })),
              ...(hasUnassigned ? [{ value: unassignedStore, label: unassignedLabel }] : []),
            ]}
            value={chosenStore}
            onChange={(store) => {
              setChosenStore(store);
              setLimit(transferHistoryPageSize);
            }}
            className="px-4 py-2"
          />
        )}
        {found.length === 0 && (
          <p className="px-4 py-3 text-ink-muted">{t('mobileProducts.transferDraft.history.emptyStore')}</p>
        )}
        {found.slice(0, limit).map((draft) => (
          <HistoryEntry
            key={draft.id}
            draft={draft}
            names={names}
            storeName={storeNames.size > 0 ? (storeNames.get(storeOf(draft)) ?? unassignedLabel) : null}
          />
        ))}
        {more > 0 && (
          <Button
            look="text"
            className="w-full"
            onClick={() => setLimit((count) => count + transferHistoryPageSize)}
          >
            {t('mobileProducts.transferDraft.history.showMore', { count: formatNumber(more, locale) })}
          </Button>
        )}
      </div>
    </Disclosure>
  );
}

interface HistoryNames {
  staff: ReturnType<typeof buildStaffNameDirectory>;
  locations: ReadonlyMap<string, string>;
  goods: ReadonlyMap<string, TransferDraftSheetProps['lineLabels'][number]>;
}

interface HistoryEntryProps {
  draft: TransferDraft;
  names: HistoryNames;
  storeName: string | null;
}

function HistoryEntry({ draft, names, storeName }: HistoryEntryProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const [isOpen, setOpen] = useState(false);
  const [showsAll, setShowsAll] = useState(false);
  const moved = transferDraftMovedTotal(draft);
  const planned = transferDraftPlannedTotal(draft);
  const completer = transferDraftCompleterLabel(draft, names.staff, locale);
  const lines = showsAll ? draft.lines : draft.lines.slice(0, firstHistoryLines);
  const hidden = draft.lines.length - lines.length;
  return (
    <div>
      <ButtonRow chevron="down" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        <RowLine end={moved !== null && <b className="font-semibold">{formatPieces(moved, locale)}</b>}>
          {draft.title}
        </RowLine>
        <RowLine
          quiet
          end={
            moved === null || planned === null
              ? t('mobileProducts.transferDraft.history.quantityError')
              : t('mobileProducts.transferDraft.history.outOf', { planned: formatPieces(planned, locale) })
          }
        >
          {transferDraftHistoryLabel(draft, locale)}
        </RowLine>
        {storeName && <RowLine quiet>{storeName}</RowLine>}
        {completer && (
          <RowLine quiet>
            {t('mobileProducts.transferDraft.history.completedBy', { name: completer })}
          </RowLine>
        )}
      </ButtonRow>
      {isOpen && (
        <ul className="animate-item-in pb-1">
          {lines.map((line) => (
            <HistoryLine key={line.id} line={line} listStatus={draft.status} names={names} />
          ))}
          {hidden > 0 && (
            <li className="px-4">
              <Button look="text" onClick={() => setShowsAll(true)}>
                {t('mobileProducts.transferDraft.history.more', { count: formatNumber(hidden, locale) })}
              </Button>
            </li>
          )}
        </ul>
      )}
    </div>
  );
}

const lineTones = { picked: 'success', short: 'warning', missing: 'danger', planned: 'neutral' } as const;

interface HistoryLineProps {
  line: TransferDraftLine;
  listStatus: TransferDraft['status'];
  names: HistoryNames;
}

function HistoryLine({ line, listStatus, names }: HistoryLineProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const goods = names.goods.get(line.variantId);
  const quantity = transferLineShownQuantity(line, listStatus);
  return (
    <li className="pt-1 pr-[38px] pb-2 pl-4">
      <RowLine
        end={
          <span className={classNames('font-semibold', quantity === 0 && 'text-ink-faint')}>
            {formatPacksAndPieces(quantity, goods?.piecesPerPack ?? null, locale)}
          </span>
        }
      >
        {goods?.productLabel ?? t('mobileProducts.transferDraft.fallback.product')}
      </RowLine>
      <RowLine
        quiet
        end={
          <Badge small tone={lineTones[line.status]}>
            {transferLineHistoryStatusLabel(line.status, locale)}
          </Badge>
        }
      >
        {goods?.variantLabel}
      </RowLine>
      <RowLine quiet>
        {names.locations.get(line.fromLocationId) ?? t('mobileProducts.transferDraft.fallback.source')}{' '}
        <ArrowRightIcon />{' '}
        {names.locations.get(line.toLocationId) ?? t('mobileProducts.transferDraft.fallback.destination')}
      </RowLine>
    </li>
  );
}
