import { expect, test, vi } from 'vitest';
import { defaultMoneyConfig } from '../../domain/format/money';
import { renderInTest } from '../../ui/render-in-test';
import type { PageMessages } from '../screen/use-page-messages';
import { emptySaleViewModel } from '../view-model/sale-view-model';
import type { SalePageData } from '../view-model/use-sale-page-data';
import { useSaleDrafts } from './use-sale-drafts';

const viewModel = emptySaleViewModel('ru', defaultMoneyConfig);
const shown = { ...viewModel, draft: { id: 'old' } } as SalePageData['viewModel'];
const currentDraftId = { current: 'old' as string | null };
const select = vi.fn();

/** The old draft is on the screen, and was asked for. */
function Probe({ latestDraftId }: { latestDraftId: string }) {
  useSaleDrafts({
    data: {
      isReady: true,
      isDraftSelectionReady: true,
      isCustomerPickerReady: true,
      isVariantPickerReady: true,
      latestDraftId,
      storeId: null,
      viewModel: shown,
    },
    selection: { requestedDraftId: 'old', currentDraftId, select },
    messages: {} as PageMessages,
    onDraftReplaced: () => undefined,
  });
  return null;
}

test('a draft that was just chosen is not given up for the one that is still on the screen', () => {
  const view = renderInTest(<Probe latestDraftId="old" />);
  currentDraftId.current = 'new';
  view.rerender(<Probe latestDraftId="new" />);
  expect(select).not.toHaveBeenCalled();
  view.unmount();
});
