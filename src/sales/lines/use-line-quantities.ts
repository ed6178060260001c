import { useLayoutEffect, useMemo, useState } from 'react';
import { findSaleDraft, setSaleDraftLineQuantity } from '../../accounting/drafts/draft-store';
import type { MoneyConfig } from '../../domain/format/money';
import { lineDisplayLabel } from '../../domain/records/names';
import type { UiLocale } from '../../domain/text/translate';
import { triggerErrorHaptic } from '../../ui/haptics';
import { useInstantMap } from '../../ui/use-instant-map';
import { type AskedEdit, isAheadOf, notStoredYet } from '../view-model/asked-edits';
import { forgetLineEdit, keepLineEdit, type LineEdit } from '../view-model/unstored-line-edits';
import type { SaleViewLine, SaleViewModel } from '../view-model/view-model-types';
import { showAskedEdits } from './asked-line-edits';
import type { QuantityChange } from './LineCard';
import { createQuantityQueue, type QuantityQueue, quantityKey } from './line-quantity-queue';

export interface QuantityWriteFailure {
  kind: 'quantityUpdate';
  draftId: string;
  lineId: string;
  itemLabel: string;
}

interface AskedLineEdit extends AskedEdit, LineEdit {
  lineId: string;
}

export interface LineQuantities {
  /** The view with what was tapped on its lines but is not stored yet. */
  view: SaleViewModel;
  /** The first failure of the draft on screen. */
  failure: QuantityWriteFailure | null;
  changeLineQuantity: (line: SaleViewLine, change: QuantityChange) => void;
  /** The sums follow a new price at once, like a quantity. `storing` answers with the draft's new `updatedAt`. */
  followPrice: (draftId: string, lineId: string, unitPrice: number, storing: Promise<number>) => void;
  forgetFailure: (failure: QuantityWriteFailure) => void;
  hasFailure: (draftId: string) => boolean;
  whenIdle: QuantityQueue['whenIdle'];
}

export function useLineQuantities({
  viewModel,
  locale,
  moneyConfig,
}: {
  viewModel: SaleViewModel;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}): LineQuantities {
  const { draft } = viewModel;
  const [queue] = useState(() =>
    createQuantityQueue({ read: readStoredQuantity, write: setSaleDraftLineQuantity }),
  );
  const asked = useInstantMap<AskedLineEdit>();
  const failures = useInstantMap<QuantityWriteFailure>();
  const { set: setFailure } = failures;

  const view = useMemo(() => {
    const askedByLine = new Map<string, LineEdit>();
    for (const { lineId, storedAt, ...edit } of asked.entries.values()) {
      if (isAheadOf(viewModel.draft, { storedAt }))
        askedByLine.set(lineId, { ...askedByLine.get(lineId), ...edit });
    }
    return showAskedEdits(viewModel, askedByLine, locale, moneyConfig);
  }, [viewModel, asked.entries, locale, moneyConfig]);
  useLayoutEffect(() => {
    for (const [key, each] of asked.entries) {
      if (!isAheadOf(draft, each)) asked.set(key, null);
    }
  }, [draft, asked]);

  function changeLineQuantity(line: SaleViewLine, change: QuantityChange) {
    if (draft === null) return;
    const draftId = draft.id;
    const lineId = line.id;
    const key = quantityKey(draftId, lineId);
    setFailure(key, null);
    const start = asked.now().get(key)?.quantity ?? line.quantity;
    const quantity = attempt(change, start);
    if (quantity === null) asked.set(key, null);
    else if (quantity !== start) asked.set(key, { lineId, quantity, storedAt: notStoredYet });
    if (quantity !== null) keepLineEdit(draftId, lineId, { quantity });

    const queued = queue.enqueue(draftId, lineId, change);
    queued.completion.then(
      (storedAt) => {
        if (!queued.isLatest()) return;
        forgetLineEdit(draftId, lineId, 'quantity');
        const current = asked.now().get(key);
        if (current?.storedAt === notStoredYet) asked.set(key, { ...current, storedAt });
      },
      () => {
        if (!queued.isLatest()) return;
        forgetLineEdit(draftId, lineId, 'quantity');
        asked.set(key, null);
        setFailure(key, { kind: 'quantityUpdate', draftId, lineId, itemLabel: lineDisplayLabel(line) });
        void triggerErrorHaptic();
      },
    );
  }

  function followPrice(draftId: string, lineId: string, unitPrice: number, storing: Promise<number>) {
    const key = `${quantityKey(draftId, lineId)} price`;
    const asking = { lineId, unitPrice, storedAt: notStoredYet };
    const settle = (settled: AskedLineEdit | null) => {
      if (asked.now().get(key) === asking) asked.set(key, settled);
    };
    asked.set(key, asking);
    storing.then(
      (storedAt) => settle({ ...asking, storedAt }),
      () => settle(null),
    );
  }

  const failure = [...failures.entries.values()].find(({ draftId }) => draftId === draft?.id) ?? null;
  const isLineGone = failure !== null && !viewModel.lines.some(({ id }) => id === failure.lineId);
  // A removed line takes its failure along: left behind, it would keep the draft from being finalized.
  useLayoutEffect(() => {
    if (isLineGone) setFailure(quantityKey(failure.draftId, failure.lineId), null);
  }, [failure, isLineGone, setFailure]);

  return {
    view,
    failure: isLineGone ? null : failure,
    changeLineQuantity,
    followPrice,
    forgetFailure: ({ draftId, lineId }) => setFailure(quantityKey(draftId, lineId), null),
    hasFailure: (draftId) => [...failures.now().values()].some((failure) => failure.draftId === draftId),
    whenIdle: queue.whenIdle,
  };
}

function attempt(change: QuantityChange, quantity: number): number | null {
  try {
    return change(quantity);
  } catch {
    return null;
  }
}

async function readStoredQuantity(draftId: string, lineId: string): Promise<number> {
  const draft = await findSaleDraft(draftId);
  if (draft?.status !== 'draft') throw new Error('Draft is unavailable for a quantity update.');
  const line = draft.lines.find(({ id }) => id === lineId);
  if (!line) throw new Error('Draft line is unavailable for a quantity update.');
  return line.quantity;
}
