import { expect, test } from 'vitest';
import { type ChangedRow, isRecordEdit, renewEdit } from './record-edits';
import { sampleCustomer, sampleId, sampleProduct, sampleVariant } from './sample-records';
import type { SyncCommand } from './wire';

const envelope = { commandId: sampleId(1), deviceId: sampleId(2), createdAt: 1, payloadHash: null };

function renew(content: object, rows: readonly ChangedRow[]) {
  const command = { ...envelope, ...content } as SyncCommand;
  if (!isRecordEdit(command)) throw new Error('It changes a record that was there.');
  return renewEdit(command, new Map(rows.map((row) => [row.stored.id, row])));
}

test('an edit keeps what it had changed, and gives way where the same was typed anew since', () => {
  const opened = sampleCustomer({ name: 'Азиз ака', shopName: null, phone: null, updatedAt: 10 });
  const customer = { ...opened, shopName: 'Мода', phone: '90 123', updatedAt: 20 };
  const reentered = { ...opened, phone: '90 777', updatedAt: 90 };
  // By an edit that goes out before this one, but did not show when this one was made.
  const stored = { ...reentered, name: 'Азиз Каримов', updatedAt: 95 };
  const row = { opened, reentered, stored };
  expect(renew({ type: 'customer.upsert', payload: { customer }, baseUpdatedAt: 10 }, [row])).toMatchObject({
    payload: {
      customer: {
        ...{ name: 'Азиз Каримов', shopName: 'Мода', phone: '90 777' },
        ...{ searchText: 'азиз каримов мода 90 777', updatedAt: 96 },
      },
    },
    baseUpdatedAt: 95,
  });
});

test('the tags of a product follow it without the colour that it no longer has', () => {
  const opened = sampleProduct({ updatedAt: 10 });
  const [black, red] = [1, 2].map((number) => sampleVariant({ id: sampleId(number), updatedAt: 10 }));
  if (!black || !red) throw new Error('There are two.');
  const payload = {
    product: { ...opened, tags: ['хлопок'], updatedAt: 20 },
    variants: [black, red],
    baseVariantUpdatedAts: { [black.id]: 10, [red.id]: 10 },
  };
  const { tags: _, ...stored } = { ...opened, modelName: 'Парка', updatedAt: 90 };
  const renewed = renew({ type: 'product.save', payload, baseUpdatedAt: 10 }, [
    { opened, stored, reentered: stored },
    { opened: black, stored: { ...black, updatedAt: 91 } },
  ]);
  expect(renewed).toMatchObject({
    payload: {
      product: { modelName: 'Парка', tags: ['хлопок'] },
      variants: [{ id: black.id, searchText: expect.stringContaining('парка') }],
      baseVariantUpdatedAts: { [black.id]: 91 },
    },
    baseUpdatedAt: 90,
  });
});

test('an edit over newer data keeps what others have entered; where both changed the same, it stays', () => {
  const opened = sampleProduct({ colors: ['красный'], notes: null, updatedAt: 10 });
  const attributes = { seasons: ['winter'], garmentType: null, sizeRuns: [], tags: [] };
  const typed = { colors: ['красный', 'синий'], notes: 'Мягкая', ...attributes, updatedAt: 95 };
  const stored = {
    ...opened,
    colors: ['красный', 'белый'],
    notes: 'Тёплая',
    tags: ['cut:slim'],
    updatedAt: 90,
  };
  const content = {
    type: 'product.upsert',
    payload: { product: { ...opened, ...typed } },
    baseUpdatedAt: 10,
  };
  expect(renew(content, [{ opened, stored }])).toMatchObject({
    payload: {
      product: { ...typed, colors: ['красный', 'синий', 'белый'], tags: ['cut:slim'], updatedAt: 96 },
    },
    baseUpdatedAt: 90,
  });
});
