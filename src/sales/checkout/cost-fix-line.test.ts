import { expect, test } from 'vitest';
import { type CostIssue, SaleCostIssueError } from '../../accounting/finalize/sale-cost-issues';
import { costFixLineFromError } from './cost-fix-line';
import { sampleViewLine } from './sample-checkout';

const issue: CostIssue = {
  lineId: 'b',
  variantId: 'variant',
  itemLabel: '',
  quantity: 1,
  reason: 'missing-default-unit-cost',
  message: '',
  isOwnerFixable: true,
};
const lines = ['a', 'b'].map((id) => sampleViewLine({ id }));

test.each([
  { name: 'a missing cost', error: new SaleCostIssueError([issue]), lineId: 'b' },
  {
    name: 'the first that can be repaired',
    error: new SaleCostIssueError([
      { ...issue, lineId: 'a', reason: 'legacy-zero-cost-lots', isOwnerFixable: false },
      { ...issue, lineId: 'gone' },
      issue,
    ]),
    lineId: 'b',
  },
  {
    name: 'old lots without cost',
    error: new SaleCostIssueError([{ ...issue, reason: 'legacy-zero-cost-lots', isOwnerFixable: false }]),
    lineId: undefined,
  },
  {
    name: 'a line that holds another variant by now',
    error: new SaleCostIssueError([{ ...issue, variantId: 'another' }]),
    lineId: undefined,
  },
  { name: 'any other failure', error: new Error('Нет связи'), lineId: undefined },
])('$name: $lineId', ({ error, lineId }) => {
  expect(costFixLineFromError(error, lines, 'ru')?.id).toBe(lineId);
});

test('the cost is asked for anew', () => {
  expect(costFixLineFromError(new SaleCostIssueError([issue]), lines, 'ru')).toMatchObject({
    defaultUnitCost: 0,
    costIssueReason: 'missing-default-unit-cost',
    isCostFixable: true,
  });
});
