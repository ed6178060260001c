// One colour and size that can go on the list: where from, and how much in packs and pieces.

import { useState } from 'react';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { Choice } from '../../ui/Choice';
import { FactText } from '../../ui/FactText';
import { IconButton } from '../../ui/IconButton';
import { TrashIcon } from '../../ui/icons';
import { ButtonRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { NumberField } from '../../ui/NumberField';
import { useText } from '../../ui/use-text';
import type { TransferCandidate, TransferCandidateSource } from './candidates';
import { GoodsEntryForm } from './GoodsEntryForm';
import { packSizeOf } from './goods-entry';
import {
  digitsOnly,
  formatPacksAndPieces,
  formatPieces,
  parseTransferQuantityInput,
} from './transfer-quantities';
import { translateTransferText } from './transfer-texts';
import type { AddGoods } from './use-add-goods';

/**
 * Russian needs three forms after a number, in the order of 1 место, 3 места, 5 мест. The Uzbek
 * noun stays the same after a number, so one string is enough.
 */
const placeUnitForms = { ru: ['место', 'места', 'мест'], 'uz-Latn': 'joy' } as const;

interface CandidateCardProps {
  candidate: TransferCandidate;
  adding: AddGoods;
}

/**
 * Whether the card is open, which place is chosen and what has been typed are all read from
 * `adding` by variant id, so the card itself holds no state. `openVariantId` is a single id, which
 * means cards of two different variants can't be open at once.
 */
export function CandidateCard({ candidate, adding }: CandidateCardProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { variantId, productLabel: product, variantLabel: variant, piecesPerPack, sources } = candidate;
  const isOpen = adding.openVariantId === variantId;
  // The remembered place can be absent, either because none was chosen yet or because it is no
  // longer among the sources. The first source then stands in: with sources A and B and a
  // remembered C, A is used. With no sources this is undefined, which is why the open part below
  // also checks `source`.
  const source = sources.find(({ id }) => id === adding.sourceIds[variantId]) ?? sources[0];
  // What is typed for this variant goes in along with the stored pack size, so the header line can
  // follow the entry. The badge and the place chips pass the stored `piecesPerPack` instead.
  const packSize = packSizeOf(adding.typedOf(variantId), piecesPerPack);
  // This looks at the candidate's own quantity, not at that of the chosen place, so the badge
  // doesn't change when the user switches to a place with nothing planned.
  const isAdded = candidate.plannedQuantity > 0;
  // It begins with the variant; the only one of a product may have no name.
  const packLine =
    packSize === null
      ? t('mobileProducts.transferDraft.add.packMissing', { variant })
      : t('mobileProducts.transferDraft.add.packInfo', { variant, count: formatNumber(packSize, locale) });
  // The key of `PlannedFromSource` contains the planned quantity on purpose. Its field reads that
  // quantity just once, on mount, so going from 20 to 35 planned has to mount it anew; without the
  // key the field would go on showing 20. The place id in the key does the same when another place
  // is chosen. The `replace` is anchored to the start, so it cuts the separator left by a nameless
  // variant and leaves later ones alone.
  return (
    <div>
      <ButtonRow
        chevron="down"
        aria-label={t('mobileProducts.transferDraft.add.configureAria', { product, variant })}
        aria-expanded={isOpen}
        onClick={() => adding.toggleCard(variantId)}
      >
        <RowLine
          end={
            <Badge tone={isAdded ? 'success' : 'neutral'}>
              {isAdded
                ? t('mobileProducts.transferDraft.add.addedQuantity', {
                    quantity: formatPacksAndPieces(candidate.plannedQuantity, piecesPerPack, locale),
                  })
                : t('mobileProducts.transferDraft.add.sourceCount', {
                    count: formatCount(sources.length, locale, placeUnitForms),
                  })}
            </Badge>
          }
        >
          {product}
        </RowLine>
        <RowLine quiet>
          <FactText>{packLine.replace(/^ · /, '')}</FactText>
        </RowLine>
      </ButtonRow>
      {isOpen && source && (
        <div className="grid animate-item-in gap-3 px-4 pt-1 pb-4">
          <SourceChoice candidate={candidate} source={source} adding={adding} />
          {source.planned > 0 && (
            <PlannedFromSource
              key={`${source.id} ${source.planned}`}
              candidate={candidate}
              source={source}
              adding={adding}
            />
          )}
          <GoodsEntryForm candidate={candidate} source={source} adding={adding} />
        </div>
      )}
    </div>
  );
}

/**
 * `source` is the place after the fallback has been applied, so the parts below can rely on it
 * being there.
 */
interface SourceProps extends CandidateCardProps {
  source: TransferCandidateSource;
}

/**
 * A place with nothing left to add stays selectable and shows a status in place of a quantity. It
 * has to, because the quantity already planned from a place can be changed only while that place
 * is chosen.
 */
function SourceChoice({ candidate, source, adding }: SourceProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { variantId, productLabel: product, variantLabel: variant, piecesPerPack, sources } = candidate;
  return (
    <Choice
      look="chips"
      label={t('mobileProducts.transferDraft.add.sourceAria', { product, variant })}
      options={sources.map(({ id, label, availableToAdd }) => ({
        value: id,
        label: (
          <span>
            {label}{' '}
            <span className="text-small font-normal text-ink-muted">
              {availableToAdd > 0
                ? formatPacksAndPieces(availableToAdd, piecesPerPack, locale)
                : t('mobileProducts.transferDraft.add.statusAdded')}
            </span>
          </span>
        ),
      }))}
      value={source.id}
      onChange={(locationId) => adding.chooseSource(variantId, locationId)}
    />
  );
}

/** What is on the list already can be counted anew or taken off. */
function PlannedFromSource({ candidate, source, adding }: SourceProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { variantId, productLabel: product, variantLabel: variant, piecesPerPack } = candidate;
  // Kept as text, so the field can hold whatever digits are being typed; nothing reaches the list
  // until a button is pressed.
  const [typedTotal, setTypedTotal] = useState(String(source.planned));
  const total = parseTransferQuantityInput(typedTotal);
  const names = { product, variant, source: source.label };
  // A null total means the text couldn't be taken as a quantity, and it is tested first so that
  // the comparison gets a number. The limit is `available`, not `availableToAdd`, because the
  // field holds the whole total and not an addition: with 50 available and 20 planned, 50 passes
  // and 51 gives the message. Without a problem this is `false`, not undefined, hence the
  // conversions where it is used.
  const error =
    total === null
      ? t('mobileProducts.batchTransfer.error.tooLarge')
      : total > source.available &&
        t('mobileProducts.transferDraft.add.available', {
          source: source.label,
          quantity: formatPieces(source.available, locale),
        });
  // `setTotal` receives the new total for this place, not a difference, so the bin button removes
  // the goods by sending 0. The change button stays disabled while the total has an error or
  // equals what is planned. Its null check repeats for the type what the error already rules out.
  return (
    <div>
      <p className="pb-1 text-small text-ink-muted">
        {t('mobileProducts.transferDraft.add.inList', {
          source: source.label,
          quantity: formatPacksAndPieces(source.planned, piecesPerPack, locale),
        })}
      </p>
      <div className="flex items-end gap-2">
        <NumberField
          label={t('mobileProducts.transferDraft.add.totalPieces')}
          aria-label={t('mobileProducts.transferDraft.add.quantityAria', names)}
          aria-invalid={error ? true : undefined}
          value={typedTotal}
          onText={(text) => setTypedTotal(digitsOnly(text))}
          className="min-w-0 flex-1"
        />
        <Button
          look="secondary"
          disabled={Boolean(error) || total === source.planned}
          onClick={() => total !== null && adding.setTotal(variantId, source.id, total)}
        >
          {t('mobileProducts.transferDraft.add.change')}
        </Button>
        <IconButton
          label={t('mobileProducts.transferDraft.add.removeAria', names)}
          onClick={() => adding.setTotal(variantId, source.id, 0)}
          className="-mr-3 text-ink-muted"
        >
          <TrashIcon className="size-5" />
        </IconButton>
      </div>
      {error && (
        <p role="alert" className="pt-1 text-small text-danger">
          {error}
        </p>
      )}
    </div>
  );
}
