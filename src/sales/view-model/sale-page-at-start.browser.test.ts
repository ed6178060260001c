import { expect, test } from 'vitest';
import { addVariantToSaleDraft, createSaleDraft, findSaleDraft } from '../../accounting/drafts/draft-store';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { readSalePageAhead, takeSalePageReadAhead } from './sale-page-at-start';
import { keepLineEdit } from './unstored-line-edits';

test('an app that was killed right after a tap opens with what was tapped', async () => {
  const variant = sampleVariant({});
  await posDatabase.products.add(sampleProduct());
  await posDatabase.productVariants.add(variant);
  const draftId = await createSaleDraft();
  await addVariantToSaleDraft({ draftId, variantId: variant.id, quantity: 2 });
  const lineId = (await findSaleDraft(draftId))?.lines[0]?.id ?? '';
  keepLineEdit(draftId, lineId, { quantity: 7, unitPrice: 190_000 });
  await readSalePageAhead(draftId, { session: null, syncState: null });
  expect(takeSalePageReadAhead()?.data.draft?.total).toBe(1_330_000);
});
