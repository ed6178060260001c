import { expect, test } from 'vitest';
import type { TransferDraftLineStatus } from '../domain/records/transfer-drafts';
import {
  assertTransferDraftExecutable,
  summarizeTransferDraftLines,
  transferLineExecutableQuantity,
} from './transfer-line-rules';

const line = (status: TransferDraftLineStatus, pickedQuantity = 0) => ({
  status,
  pickedQuantity,
  quantity: 10,
});

test.each([
  ['planned', 4, 0, 'unresolvedCount'],
  ['missing', 4, 0, 'missingCount'],
  ['short', 4, 4, 'shortCount'],
  ['short', 0, 0, 'unresolvedCount'],
  ['short', 10, 0, 'unresolvedCount'],
  ['picked', 0, 10, 'pickedCount'],
  ['picked', 7, 7, 'pickedCount'],
] as const)('a line "%s" with %i of 10 picked moves %i', (status, picked, moved, count) => {
  expect(transferLineExecutableQuantity(line(status, picked))).toBe(moved);
  expect(summarizeTransferDraftLines([line(status, picked)])).toMatchObject({
    executableQuantity: moved,
    [count]: 1,
  });
});

test.each([
  ['Добавьте хотя бы один товар', []],
  ['Проверьте все позиции', [line('missing'), line('planned')]],
  ['нет собранных товаров', [line('missing')]],
])('a list is not carried out: %s', (message, lines) => {
  expect(() => assertTransferDraftExecutable(lines)).toThrow(message);
});
