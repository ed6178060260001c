import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { defaultMoneyConfig } from '../../domain/format/money';
import { posDatabase } from '../../store/database';
import { testStoreId } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import type { PageMessages } from '../screen/use-page-messages';
import { emptySaleViewModel } from '../view-model/sale-view-model';
import type { SalePageData } from '../view-model/use-sale-page-data';
import { useSaleDrafts } from './use-sale-drafts';

const viewModel = emptySaleViewModel('ru', defaultMoneyConfig);
const currentDraftId = { current: null as string | null };
const select = vi.fn();
const messages = { show: vi.fn(), showError: vi.fn() };
let view: RenderedView;

interface Shown {
  draftId?: string | null;
  latestDraftId?: string | null;
  storeId?: string | null;
}

/** The screen shows what was asked for. */
function Probe({ draftId = null, latestDraftId = null, storeId = null }: Shown) {
  const draft = draftId === null ? null : { id: draftId };
  useSaleDrafts({
    data: {
      isReady: true,
      isDraftSelectionReady: true,
      isCustomerPickerReady: true,
      isVariantPickerReady: true,
      latestDraftId,
      storeId,
      viewModel: { ...viewModel, draft } as SalePageData['viewModel'],
    },
    selection: { requestedDraftId: draftId, currentDraftId, select },
    messages: messages as unknown as PageMessages,
    onDraftReplaced: () => undefined,
  });
  return null;
}

beforeEach(async () => {
  await openDevice('seller');
  vi.clearAllMocks();
  currentDraftId.current = null;
});
afterEach(() => {
  view.unmount();
  closeDevice();
});

test('a draft that was just chosen is not given up for the one that is still on the screen', () => {
  currentDraftId.current = 'old';
  view = renderInTest(<Probe draftId="old" latestDraftId="old" />);
  currentDraftId.current = 'new';
  view.rerender(<Probe draftId="old" latestDraftId="new" />);
  expect(select).not.toHaveBeenCalled();
});

test('a seller who stood without a store for a moment gets his draft in the next one', async () => {
  const { businessMembershipStoreAssignments: assignments } = posDatabase;
  const assigned = await assignments.toArray();
  await assignments.clear();
  view = renderInTest(<Probe />);
  await vi.waitFor(() => expect(messages.showError).toHaveBeenCalled());

  await assignments.bulkPut(assigned);
  view.rerender(<Probe storeId={testStoreId} />);
  await vi.waitFor(() => expect(select).toHaveBeenCalledWith(expect.any(String)));
  expect(messages.show).toHaveBeenCalledWith({ pageError: null });
});
