import { expect, test } from 'vitest';
import { isStorageFull, StorageFullError } from './full-storage';

const full = new DOMException('', 'QuotaExceededError');

test.each([
  ['as the browser reports it', full, true],
  ['in an ended transaction', Object.assign(new Error('AbortError'), { inner: full }), true],
  ['among many rows', Object.assign(new Error('BulkError'), { failures: [new Error('one'), full] }), true],
  ['told in plain words already', new StorageFullError(), true],
  ['another failure', Object.assign(new Error('AbortError'), { inner: null }), false],
  ['nothing', null, false],
])('a phone without space, %s', (_, error, isFull) => {
  expect(isStorageFull(error)).toBe(isFull);
});
