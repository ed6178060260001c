/*
 * Lets the user pick a destination, search the goods and put them on a transfer list, with one
 * card for each candidate. The view keeps no state of its own: the query, the hide switch and the
 * counts come from `adding`, while the destination id and the save status come from `sheet`.
 * Typing, choosing and toggling call back into `adding`, and the next render shows the result. The
 * cards receive the same `adding` object, so the counts above them and the cards below work from
 * one source.
 */
import { PackageSearch } from 'lucide-react';
import { formatNumber } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Chip } from '../../ui/Choice';
import { EmptyState } from '../../ui/EmptyState';
import { FactText } from '../../ui/FactText';
import { useLocale } from '../../ui/LocaleProvider';
import { SearchField } from '../../ui/SearchField';
import { SelectField } from '../../ui/SelectField';
import { useText } from '../../ui/use-text';
import { CandidateCard } from './CandidateCard';
import { translateTransferText } from './transfer-texts';
import type { AddGoods } from './use-add-goods';
import type { TransferSheet } from './use-transfer-sheet';

export function AddGoodsView({ adding, sheet }: { adding: AddGoods; sheet: TransferSheet }) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  // `candidates` is what gets drawn now, while the counts describe more than that, so an empty
  // `candidates` alone doesn't mean there are no goods. With 4 added, 0 remaining and the added
  // ones hidden, the list is empty but the text offers to show them again. The empty state needs
  // added plus remaining to be 0, so the two messages never appear together.
  const { destinations, canAdd, candidates, addedCount, remainingCount, hiddenCount } = adding;
  // The select has three cases. When adding is possible it shows the form's destination. When it
  // isn't and there are no destinations, the value is '' so that it matches the single placeholder
  // option. When it isn't but destinations exist, the value is null, because '' would match none
  // of the listed ids.
  return (
    <>
      <Band
        padded
        className="pt-3"
        title={t('mobileProducts.transferDraft.add.title')}
        caption={t('mobileProducts.transferDraft.add.description')}
      >
        <SelectField
          label={t('mobileProducts.transferDraft.add.destination')}
          aria-label={t('mobileProducts.transferDraft.add.destinationAria')}
          disabled={destinations.length === 0}
          options={
            destinations.length === 0
              ? [{ value: '', label: t('mobileProducts.transferDraft.add.noDestination') }]
              : destinations.map(({ id, label }) => ({ value: id, label }))
          }
          value={destinations.length === 0 || canAdd ? (canAdd ? sheet.form.toLocationId : '') : null}
          onChange={adding.chooseDestination}
        />
        {!canAdd && (
          <Alert tone="warning" className="mt-3">
            {t('mobileProducts.transferDraft.add.noSource')}
          </Alert>
        )}
        <SearchField
          label={t('mobileProducts.transferDraft.add.searchAria')}
          placeholder={t('mobileProducts.transferDraft.add.searchPlaceholder')}
          value={adding.query}
          onChange={adding.search}
          maxLength={textLengthLimits.searchQuery}
          autoCorrect="off"
          spellCheck={false}
          className="mt-3"
        />
        <div className="mt-2 flex min-h-11 flex-wrap items-center justify-between gap-x-3">
          <AddedCounts adding={adding} sheet={sheet} />
          {addedCount > 0 && (
            <Chip compact chosen={adding.hidesAdded} onClick={adding.toggleAdded}>
              {t(`mobileProducts.transferDraft.add.${adding.hidesAdded ? 'showAll' : 'hideReady'}`)}
            </Chip>
          )}
        </div>
      </Band>
      <Band divided>
        {candidates.map((candidate) => (
          <CandidateCard key={candidate.variantId} candidate={candidate} adding={adding} />
        ))}
        {candidates.length === 0 && adding.hidesAdded && addedCount > 0 && (
          <div className="px-4 py-3">
            <p className="text-ink-muted">{t('mobileProducts.transferDraft.add.allAdded')}</p>
            <Button look="text" onClick={adding.toggleAdded}>
              {t('mobileProducts.transferDraft.add.showAdded')}
            </Button>
          </div>
        )}
        {addedCount + remainingCount === 0 && (
          <EmptyState icon={<PackageSearch className="size-7" />}>
            {t('mobileProducts.transferDraft.add.empty')}
          </EmptyState>
        )}
        {hiddenCount > 0 && (
          <Button look="text" className="w-full" onClick={adding.showMore}>
            {t('mobileProducts.transferDraft.add.showMore', { count: formatNumber(hiddenCount, locale) })}
          </Button>
        )}
      </Band>
    </>
  );
}

/**
 * `idle` shares the word of `saved`, and `error` reads as `unsaved`. The value becomes the last
 * part of a text key, so a status without an entry here would give a key ending in "undefined".
 */
const saveStateKeys = { saving: 'saving', error: 'unsaved', saved: 'saved', idle: 'saved' } as const;

function AddedCounts({ adding, sheet }: { adding: AddGoods; sheet: TransferSheet }) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { addedCount, remainingCount } = adding;
  // This has to stay below the hooks, since React needs them called in the same order on each
  // render.
  if (addedCount + remainingCount === 0) return null;
  // For a list that isn't kept, the third entry is `false`. The filter drops it before the join;
  // otherwise the line would end in " · false".
  const parts = [
    t('mobileProducts.transferDraft.add.added', { count: formatNumber(addedCount, locale) }),
    t('mobileProducts.transferDraft.add.remaining', { count: formatNumber(remainingCount, locale) }),
    sheet.isKept && t(`mobileProducts.transferDraft.add.${saveStateKeys[sheet.status]}`),
  ];
  return (
    <span className="min-w-0 flex-[1_1_8rem] text-small text-ink-muted">
      <FactText>{parts.filter(Boolean).join(' · ')}</FactText>
    </span>
  );
}
