import { Button } from '../../ui/Button';
import { PlusIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { NumberField } from '../../ui/NumberField';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import type { TransferCandidate, TransferCandidateSource } from './candidates';
import { type GoodsEntry, readGoodsEntry, type TypedGoods } from './goods-entry';
import { digitsOnly, formatPacksAndPieces, formatPieces } from './transfer-quantities';
import { translateTransferText } from './transfer-texts';
import type { AddGoods } from './use-add-goods';

interface GoodsEntryFormProps {
  candidate: TransferCandidate;
  source: TransferCandidateSource;
  adding: AddGoods;
}

export function GoodsEntryForm({ candidate, source, adding }: GoodsEntryFormProps) {
  const t = useText(translateTransferText);
  const { variantId, productLabel: product, variantLabel: variant, piecesPerPack } = candidate;
  const typed = adding.typedOf(variantId);
  const entry = readGoodsEntry(typed, { piecesPerPack, available: source.availableToAdd });
  const { packSize, hasOwnPack, pieces, problem } = entry;
  const canAdd = adding.canAdd && problem === null && pieces > 0 && adding.savingPackOf !== variantId;
  const names = { product, variant };
  const field = (name: keyof TypedGoods, placeholder: string) => ({
    label: t(`mobileProducts.transferDraft.add.${name}`),
    'aria-label': t(`mobileProducts.transferDraft.add.${name}Aria`, names),
    placeholder,
    value: typed[name],
    onText: (text: string) => adding.type(variantId, { [name]: digitsOnly(text) }),
    className: 'min-w-0 flex-[1_1_5rem]',
  });
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        if (canAdd) adding.add(candidate, source.id, pieces, packSize);
      }}
    >
      <div className="flex flex-wrap items-end gap-2">
        {!hasOwnPack && (
          <NumberField
            {...field('packSize', '12')}
            aria-invalid={problem === 'packTooSmall' ? true : undefined}
          />
        )}
        <NumberField {...field('packs', '0')} disabled={packSize === null} />
        <NumberField {...field('pieces', '0')} />
        <Button
          type="submit"
          disabled={!canAdd}
          aria-label={t('mobileProducts.transferDraft.add.actionAria', names)}
          className="px-3!"
        >
          <PlusIcon className="size-5" />
        </Button>
      </div>
      <EntryNote entry={entry} source={source} />
      {!hasOwnPack && typed.packSize !== '' && (
        <p className="pt-1 text-small text-ink-muted">
          {t(`mobileProducts.transferDraft.add.${adding.canManageProductPack ? 'ownerPack' : 'sellerPack'}`)}
        </p>
      )}
    </form>
  );
}

interface EntryNoteProps {
  entry: GoodsEntry;
  source: TransferCandidateSource;
}

/** Its line is always there, so that the fields stay where they are. */
function EntryNote({ entry: { packSize, pieces, problem }, source }: EntryNoteProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const isUnreadable = problem === 'packTooSmall' || problem === 'tooLarge';
  return (
    <p
      role={isUnreadable ? 'alert' : 'status'}
      className={classNames('min-h-6 pt-1 text-small', problem ? 'text-danger' : 'text-ink-muted')}
    >
      {noteText()}
    </p>
  );

  function noteText(): string {
    switch (problem) {
      case 'packTooSmall':
        return t('mobileProducts.transferDraft.add.packMinimum');
      case 'tooLarge':
        return t('mobileProducts.batchTransfer.error.tooLarge');
      case 'moreThanThere': {
        const quantity = formatPacksAndPieces(source.availableToAdd, packSize, locale);
        return t('mobileProducts.transferDraft.add.max', { source: source.label, quantity });
      }
      case null: {
        if (pieces === 0) return '';
        // Without a pack both would say the same.
        const amounts = [formatPacksAndPieces(pieces, packSize, locale), formatPieces(pieces, locale)];
        const total = [...new Set(amounts)].join(' · ');
        return t('mobileProducts.transferDraft.add.total', { source: source.label, total });
      }
    }
  }
}
