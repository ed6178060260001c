// How the sheet writes goods, quantities and certainty.
import { multiplySafeIntegers } from '../../domain/format/integers';
import { type CountForms, formatNumber, formatSignedCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import type { QuantityUnit } from '../command/spoken-quantity';
import type { VoiceOptionMatch } from '../match/option-score';
import type { VoiceCatalogOption } from '../match/voice-catalog';
import type { VoiceDecision } from '../match/voice-decision';
import type { SpeechRuntimeConfig } from '../voice-settings';
import { translateSalesVoiceText } from '../voice-texts';

/**
 * Russian takes three forms, as in 1 штука, 2 штуки, 5 штук; Uzbek keeps one for every number.
 */
const unitForms: Record<QuantityUnit, CountForms> = {
  pieces: { ru: ['штука', 'штуки', 'штук'], 'uz-Latn': 'dona' },
  packs: { ru: ['пачка', 'пачки', 'пачек'], 'uz-Latn': 'pachka' },
};

/** Stock can be negative: more was sold than had been booked in. */
export function formatVoiceUnitCount(count: number, unit: QuantityUnit, locale: UiLocale): string {
  return formatSignedCount(count, locale, unitForms[unit]);
}

export function formatVoiceConfidence(confidence: number, locale: UiLocale): string {
  // Takes a share of one and rounds before formatting, so 0.876 becomes 88%.
  return `${formatNumber(Math.round(confidence * 100), locale)}%`;
}

/** Null for packs of goods whose pack size nobody has entered. */
export function piecesToAdd(
  { quantity, command }: VoiceDecision,
  { piecesPerPack }: VoiceCatalogOption,
): number | null {
  // Pieces need no pack size, so they pass even for goods without one.
  if (command.quantityUnit === 'pieces') return quantity;
  // A pack size of 0 counts as missing, just like null; otherwise packs would come to zero pieces.
  // With 6 to a pack, 2 packs give 12.
  return piecesPerPack ? multiplySafeIntegers(quantity, piecesPerPack, 'Voice sale pack quantity') : null;
}

export interface VoiceMatchWording {
  product: string;
  category: string | null;
  /** Colour and size, null for goods that come in one kind. */
  variant: string | null;
  /** «2 пачки» */
  said: string;
  /** What the packs come to: «12 штук». */
  pieces: string | null;
  /** Both in one. */
  quantity: string;
  code: string | null;
  confidence: string;
  store: string;
  warehouse: string;
}

/**
 * Stock is worded in pieces even when the seller spoke of packs. The spread fills `said`, `pieces`
 * and `quantity` together, so the three agree.
 */
export function wordVoiceMatch(
  { option, confidence }: VoiceOptionMatch,
  decision: VoiceDecision,
  locale: UiLocale,
): VoiceMatchWording {
  const countPieces = (count: number) => formatVoiceUnitCount(count, 'pieces', locale);
  return {
    product: option.productLabel,
    category: option.categoryLabel,
    variant: wordVariant(option, locale),
    ...wordQuantity(option, decision, locale),
    code: option.displayCode,
    confidence: formatVoiceConfidence(confidence, locale),
    store: countPieces(option.storeOnHand),
    warehouse: countPieces(option.warehouseOnHand),
  };
}

function wordVariant(option: VoiceCatalogOption, locale: UiLocale): string | null {
  // Goods flagged this way get a translated text for having no colour in place of their own label.
  const colors = option.usesNoColorFallback
    ? translateSalesVoiceText(locale, 'salesVoice.match.noColor')
    : option.colorsLabel;
  // Null parts drop out before joining, and slashes inside a label become the same dot: «Белый /
  // Графит» without a size reads «Белый • Графит». When nothing is left, the empty string turns
  // into null.
  return (
    [colors, option.sizeRangeText]
      .filter((text) => text !== null)
      .join(' • ')
      .replaceAll(' / ', ' • ') || null
  );
}

/**
 * `pieces` is filled only when packs could be converted. It is null both for a quantity said in
 * pieces, where it would repeat `said`, and for an unknown pack size.
 */
function wordQuantity(
  option: VoiceCatalogOption,
  decision: VoiceDecision,
  locale: UiLocale,
): Pick<VoiceMatchWording, 'said' | 'pieces' | 'quantity'> {
  const { quantityUnit } = decision.command;
  const said = formatVoiceUnitCount(decision.quantity, quantityUnit, locale);
  if (quantityUnit === 'pieces') return { said, pieces: null, quantity: said };
  // Uses the same function as the adding itself, so the number shown is the number that goes into
  // the draft.
  const count = piecesToAdd(decision, option);
  if (count === null) {
    const quantity = translateSalesVoiceText(locale, 'salesVoice.match.packMissing', { packs: said });
    return { said, pieces: null, quantity };
  }
  // For 2 packs of 6 this is «12 штук», and `quantity` joins it with «2 пачки» in one translated
  // text.
  const pieces = formatVoiceUnitCount(count, 'pieces', locale);
  const quantity = translateSalesVoiceText(locale, 'salesVoice.match.packEquivalent', {
    packs: said,
    pieces,
  });
  return { said, pieces, quantity };
}

export function voiceRuntimeText(
  { device, approximateDownloadMiB }: SpeechRuntimeConfig,
  locale: UiLocale,
): string {
  // The phone's own recogniser is worded without a download size.
  if (device === 'native') return translateSalesVoiceText(locale, 'salesVoice.runtime.android');
  // An unknown size becomes an empty string, so the sentence around it is still complete.
  const size =
    approximateDownloadMiB === null
      ? ''
      : translateSalesVoiceText(locale, 'salesVoice.runtime.approxMegabytes', {
          count: formatNumber(approximateDownloadMiB, locale),
        });
  return translateSalesVoiceText(locale, 'salesVoice.runtime.whisper', { size });
}
