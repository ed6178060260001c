import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sampleSaleLine } from '../../domain/commands/sample-records';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { type SalePageSheetState, useSalePageSheetState } from './use-sale-page-sheet-state';

let view: RenderedView;
let sheets: SalePageSheetState;
let today: string;

function Probe({ isPaused = false }: { isPaused?: boolean }) {
  sheets = useSalePageSheetState(isPaused);
  today = useLiveTodayDayKey();
  return null;
}

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 22, 18, 59, 30) });
  view = renderInTest(<Probe />);
});
afterEach(() => {
  view.unmount();
  vi.useRealTimers();
});
const redraw = () => view.rerender(<Probe />);

test('a removed line is offered for five seconds, which begin anew after a pause', () => {
  sheets.pushUndo({ draftId: 'd', line: sampleSaleLine() });
  redraw();
  vi.advanceTimersByTime(4_000);
  view.rerender(<Probe isPaused />);
  vi.advanceTimersByTime(60_000);
  redraw();
  vi.advanceTimersByTime(4_900);
  redraw();
  expect(sheets.pendingUndo).not.toBeNull();
  vi.advanceTimersByTime(200);
  redraw();
  expect(sheets.pendingUndo).toBeNull();
});

test('midnight in the shop is noticed at once, or as soon as someone looks', async () => {
  expect(today).toBe('2026-12-22');
  vi.advanceTimersByTime(30_000);
  await vi.waitFor(() => expect(today).toBe('2026-12-23'), 10_000);
  vi.setSystemTime(Date.UTC(2026, 11, 24, 6));
  window.dispatchEvent(new Event('focus'));
  redraw();
  expect(today).toBe('2026-12-24');
});

test('the customer sheet always opens with its search', () => {
  sheets.openCustomerSheet();
  sheets.showCustomerCreate();
  redraw();
  expect(sheets).toMatchObject({ isCustomerSheetOpen: true, customerSheetMode: 'create' });
  sheets.closeCustomerSheet();
  redraw();
  expect(sheets).toMatchObject({ isCustomerSheetOpen: false, customerSheetMode: 'search' });
});
