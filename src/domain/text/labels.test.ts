import { afterEach, expect, test } from 'vitest';
import {
  getPaymentMethodLabelOverride,
  labelForPaymentMethod,
  labelForSaleStatus,
  labelForStockMovementType,
  setPaymentMethodLabelOverrides,
} from './labels';

afterEach(() => setPaymentMethodLabelOverrides(null));

test('the business names its payment methods in both languages, the dictionary names the rest', () => {
  setPaymentMethodLabelOverrides({ cash: 'Нал' });
  expect(labelForPaymentMethod('cash')).toBe('Нал');
  expect(labelForPaymentMethod('cash', null, 'uz-Latn')).toBe('Нал');
  expect(labelForPaymentMethod('card', null, 'uz-Latn')).toBe('Karta');
  expect(getPaymentMethodLabelOverride('card')).toBeNull();
});

test("the caller's labels win, an empty one by bringing back the dictionary's word", () => {
  setPaymentMethodLabelOverrides({ cash: 'Нал', card: 'Терминал' });
  expect(labelForPaymentMethod('cash', { cash: 'Касса' })).toBe('Касса');
  expect(labelForPaymentMethod('cash', { cash: '' })).toBe('Наличные');
  expect(labelForPaymentMethod('card', { cash: '' })).toBe('Терминал');
});

test('statuses and movements written with hyphens find their words', () => {
  expect(labelForSaleStatus('void-reversal')).toBe('Запись отмены');
  expect(labelForStockMovementType('sale-void', 'uz-Latn')).toBe('Bekor qilish');
});
