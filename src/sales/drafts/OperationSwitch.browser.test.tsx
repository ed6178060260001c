import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderInTest } from '../../ui/render-in-test';
import { OperationSwitch } from './OperationSwitch';

test('«Возврат», tapped while the draft loads, is what the draft becomes', async () => {
  const onChange = vi.fn();
  const whileLoading = (saleInteractionDisabled: boolean) => (
    <OperationSwitch value="sale" canCreateExpenses {...{ saleInteractionDisabled, onChange }} />
  );
  const view = renderInTest(whileLoading(true));
  onTestFinished(view.unmount);
  await page.getByText('Возврат').click();
  await expect.element(page.getByRole('radio', { name: 'Возврат' })).toBeChecked();
  expect(onChange).not.toHaveBeenCalled();
  view.rerender(whileLoading(false));
  await expect.poll(() => onChange.mock.calls).toEqual([['return']]);
});
