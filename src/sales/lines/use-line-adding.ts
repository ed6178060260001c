// Goods on their way into the draft, with the two questions that may come first: how much, and into which line.
import { useRef, useState } from 'react';
import {
  addVariantToSaleDraft,
  findSaleDraft,
  setSaleDraftLineQuantity,
} from '../../accounting/drafts/draft-store';
import type { ColorOption, VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { setVariantPiecesPerPack } from '../../inventory/variant-settings';
import { isAndroidApp } from '../../platform/native-shell';
import { triggerErrorHaptic, triggerLightHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useLocale } from '../../ui/LocaleProvider';
import { shortPatienceMs } from '../../ui/use-is-long';
import { useLatest } from '../../ui/use-latest';
import { useSingleRun } from '../../ui/use-single-run';
import { prewarmMicrophone } from '../../voice/engine/prewarm-microphone';
import type { VoiceProduct } from '../../voice/sheet/use-voice-input';
import type { SaleDrafts } from '../drafts/use-sale-drafts';
import type { PageMessages } from '../screen/use-page-messages';
import type { SalePageSheetState } from '../screen/use-sale-page-sheet-state';
import { packSizeForEntry, parsePackSizeInput } from '../view-model/labels';
import type { SaleViewModel } from '../view-model/view-model-types';
import type { QuantityQueue } from './line-quantity-queue';
import type { LineFocus } from './use-line-focus';

/** The goods of one line: the same variant in another colour is something else. */
export type VariantSelection = Pick<ColorOption, 'variantId' | 'colorNote'>;

type VariantPickerErrorKind = 'add-failed';

export type PackEntryErrorKind = 'invalid-quantity' | 'pack-save-failed' | 'draft-add-failed';

interface DuplicateChoice {
  selection: VariantSelection;
  packQuantity: number;
}

interface AddedGoods {
  selection: VariantSelection;
  /** The draft that was on screen when they were stored. The next one brings their line along. */
  storedBehind: SaleDraft | null;
}

export interface PackEntry {
  selection: VariantSelection;
  text: string;
  errorKind: PackEntryErrorKind | null;
  isPackPersisted: boolean;
}

export interface LineAdding {
  isAddingVariant: boolean;
  /** The same before it shows. */
  isAddingNow: () => boolean;
  variantFailure: VariantPickerErrorKind | null;
  duplicateChoice: DuplicateChoice | null;
  packEntry: PackEntry | null;
  changeVariantQuery: (query: string) => void;
  openVariantPicker: (query?: string) => void;
  closeVariantPicker: () => void;
  /** The pack size counts where the picker's rows know none. */
  addVariantSelection: (selection: VariantSelection, piecesPerPack?: number | null) => Promise<void>;
  chooseDuplicateLine: (forceNewLine: boolean) => Promise<void>;
  closeDuplicateChoice: () => void;
  changePackText: (text: string) => void;
  submitPackEntry: () => Promise<void>;
  closePackEntry: () => void;
  openVoiceInput: () => void;
  /** What was said becomes a line of its own. A failure is told in the sheet that heard it. */
  addVoiceProduct: (product: VoiceProduct) => Promise<void>;
  /** For a quantity that was said after its goods. */
  changeVoiceQuantity: (product: VoiceProduct) => Promise<void>;
}

export function useLineAdding({
  viewModel,
  drafts,
  messages,
  sheets,
  lineFocus,
  whenQuantitiesStored,
  canManageProducts,
}: {
  viewModel: SaleViewModel;
  drafts: SaleDrafts;
  messages: PageMessages;
  sheets: SalePageSheetState;
  lineFocus: LineFocus;
  whenQuantitiesStored: QuantityQueue['whenIdle'];
  canManageProducts: boolean;
}): LineAdding {
  const { locale } = useLocale();
  const adding = useSingleRun(shortPatienceMs);
  const [variantFailure, setVariantFailure] = useState<VariantPickerErrorKind | null>(null);
  const [duplicateChoice, setDuplicateChoice] = useState<DuplicateChoice | null>(null);
  const [packEntry, setPackEntry] = useState<PackEntry | null>(null);
  const lastAdded = useRef<AddedGoods | null>(null);
  const latestDraft = useLatest(viewModel.draft);

  async function addToDraft(selection: VariantSelection, quantity: number, forceNewLine = false) {
    const { isVariantSheetOpen: isPicked } = sheets;
    const draftId = await drafts.resolveActiveDraftId();
    // More of the same goods is added to what was tapped on their line.
    await whenQuantitiesStored(draftId);
    await addVariantToSaleDraft({ draftId, ...selection, quantity, forceNewLine });
    lastAdded.current = { selection, storedBehind: latestDraft.current };
    void triggerLightHaptic();
    lineFocus.focusLineOnceShown((line) => sameVariantSelection(line, selection));
    // An offer is added without the picker, which may have been opened since.
    if (isPicked) closeVariantPicker();
  }

  const addFromPicker = (selection: VariantSelection, quantity: number, forceNewLine?: boolean) =>
    adding.run(() =>
      addToDraft(selection, quantity, forceNewLine).catch(() => {
        void triggerErrorHaptic();
        setVariantFailure('add-failed');
      }),
    );

  function isOnItsWay(selection: VariantSelection): boolean {
    const { current: last } = lastAdded;
    return (
      last !== null &&
      last.storedBehind === viewModel.draft &&
      sameVariantSelection(last.selection, selection)
    );
  }

  async function editByVoice(edit: (draftId: string) => Promise<void>) {
    messages.clearPageFeedback();
    try {
      await edit(await drafts.resolveActiveDraftId());
    } catch (error) {
      void triggerErrorHaptic();
      throw error;
    }
    void triggerSuccessHaptic();
  }

  function closeVariantPicker() {
    setVariantFailure(null);
    sheets.closeVariantSheet();
  }

  return {
    isAddingVariant: adding.isRunning,
    isAddingNow: adding.isRunningNow,
    variantFailure,
    duplicateChoice,
    packEntry,
    changeVariantQuery(query) {
      setVariantFailure(null);
      sheets.changeVariantQuery(query);
    },
    openVariantPicker(query) {
      setVariantFailure(null);
      sheets.openVariantSheet(query);
    },
    closeVariantPicker,

    async addVariantSelection(selection, knownPackSize = null) {
      if (adding.isRunningNow()) return;
      const isInDraft = viewModel.lines.some((line) => sameVariantSelection(line, selection));
      // A second tap before the line is on screen means the first one.
      if (!isInDraft && isOnItsWay(selection)) return;
      messages.clearPageFeedback();
      setVariantFailure(null);
      const quantity = packSizeForEntry({
        piecesPerPack: packSizeOf(selection, viewModel.variantPickerRows) ?? knownPackSize,
        canManageProducts,
      });
      if (quantity === null) {
        return setPackEntry({ selection, text: '', errorKind: null, isPackPersisted: false });
      }
      if (isInDraft) {
        return setDuplicateChoice({ selection, packQuantity: quantity });
      }
      await addFromPicker(selection, quantity);
    },

    async chooseDuplicateLine(forceNewLine) {
      if (duplicateChoice === null || adding.isRunningNow()) return;
      setDuplicateChoice(null);
      messages.clearPageFeedback();
      setVariantFailure(null);
      await addFromPicker(duplicateChoice.selection, duplicateChoice.packQuantity, forceNewLine);
    },
    closeDuplicateChoice: () => setDuplicateChoice(null),

    changePackText: (text) =>
      setPackEntry((entry) => entry && { ...entry, text, errorKind: null, isPackPersisted: false }),
    async submitPackEntry() {
      if (packEntry === null) return;
      const { selection } = packEntry;
      const update = (changes: Partial<PackEntry>) =>
        setPackEntry((entry) => entry && { ...entry, ...changes });
      const piecesPerPack = parsePackSizeInput(packEntry.text);
      if (piecesPerPack === null) return update({ errorKind: 'invalid-quantity' });

      await adding.run(async () => {
        let failure: PackEntryErrorKind = 'pack-save-failed';
        update({ errorKind: null });
        try {
          if (!packEntry.isPackPersisted) await setVariantPiecesPerPack(selection.variantId, piecesPerPack);
          update({ isPackPersisted: true });
          failure = 'draft-add-failed';
          await addToDraft(selection, piecesPerPack);
          setPackEntry(null);
        } catch {
          void triggerErrorHaptic();
          update({ errorKind: failure });
        }
      });
    },
    closePackEntry: () => setPackEntry(null),

    openVoiceInput() {
      sheets.openVoiceSheet();
      // The question for the microphone comes while the sheet still opens. Android asks it by itself.
      if (locale === 'ru' && !isAndroidApp()) prewarmMicrophone().catch(() => undefined);
    },
    addVoiceProduct: (product) =>
      editByVoice((draftId) => addVariantToSaleDraft({ draftId, ...product, forceNewLine: true })),
    changeVoiceQuantity: (product) =>
      editByVoice(async (draftId) => {
        const draft = await findSaleDraft(draftId);
        const line = draft?.lines.findLast((line) => sameVariantSelection(line, product));
        if (!line) throw new Error('The line is gone.');
        await setSaleDraftLineQuantity(draftId, line.id, product.quantity);
      }),
  };
}

/** The same goods in another colour are something else. */
function sameVariantSelection(
  left: { variantId: string; colorNote?: string | null },
  right: { variantId: string; colorNote?: string | null },
): boolean {
  return left.variantId === right.variantId && (left.colorNote ?? null) === (right.colorNote ?? null);
}

function packSizeOf(selection: VariantSelection, rows: readonly VariantPickerRow[]): number | null {
  for (const row of rows) {
    const color = row.colorOptions.find((option) => sameVariantSelection(option, selection));
    if (color || row.variantId === selection.variantId) return (color ?? row).piecesPerPack;
  }
  return null;
}
