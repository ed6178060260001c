import { afterEach, expect, test, vi } from 'vitest';
import { persistentStore } from '../../platform/key-value-store';
import { answerRequests } from '../../sync/test-network';
import { checkCustomerCreditReturnReady } from './customer-credit-gate';

afterEach(() => {
  vi.restoreAllMocks();
  persistentStore.remove('quillet.capability.customer-credit-return');
});

const answerWith = (versionCode: number, minSupportedAppVersionCode: number) =>
  answerRequests(() => Response.json({ versionCode, minSupportedAppVersionCode }));

test('credit of a return opens once every phone must know it, and stays open', async () => {
  answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
  expect(await checkCustomerCreditReturnReady()).toBe(false);
  answerWith(200, 190);
  expect(await checkCustomerCreditReturnReady()).toBe(false);
  answerWith(196, 195);
  expect(await checkCustomerCreditReturnReady()).toBe(true);
  const asked = answerWith(196, 1);
  expect(await checkCustomerCreditReturnReady()).toBe(true);
  expect(asked).toEqual([]);
});
