import { beforeEach, expect, test } from 'vitest';
import { describeProducts } from '../../../catalog/attributes/described-products';
import type { SearchableCatalogRow } from '../../../catalog/rows/catalog-rows';
import { sampleId, sampleProduct } from '../../../domain/commands/sample-records';
import { emptyHiddenTagOptions } from '../../../domain/records/app-settings';
import { copyProductAttributes } from '../../../domain/records/product-attributes';
import type { Product } from '../../../domain/records/products';
import type { TagChatAction } from '../rules/actions';
import { reduceTagChat } from '../rules/reduce-tag-chat';
import { describeForChat } from './tag-chat-data';
import {
  beginVisit,
  type ChatSource,
  chatContext,
  type TagChatSessionState,
  upcomingProducts,
} from './visit';
import { goOn, withConversation, withPostponed, withReopened, withSaved } from './visit-steps';

const memory = { businessKey: 'b', learned: [], ignored: [], postponedIds: [] };

interface Goods {
  name: string;
  stock?: number;
  isArchived?: boolean;
  changes?: Partial<Product>;
}

async function catalogOf(
  goods: readonly Goods[],
  { readAt = 0, focusProductId = null as string | null } = {},
) {
  const products = goods.map(({ name, changes }, index) =>
    sampleProduct({ id: sampleId(index + 1), modelName: name, ...changes }),
  );
  const isCurrent = (_item: unknown, index: number) => !goods[index]?.isArchived;
  const rows = goods.map(({ stock = 10 }, index) => ({
    row: { id: sampleId(index + 1), isArchived: false, totalOnHand: stock, recentSoldQuantity: 0 },
  })) as SearchableCatalogRow[];
  const described = await describeForChat({
    rows: rows.filter(isCurrent),
    products: products.filter(isCurrent),
    variants: [],
    descriptions: { products: describeProducts(products), sizes: [] },
  });
  const data = { readAt, ...described };
  return { data, hiddenOptions: emptyHiddenTagOptions(), focusProductId } satisfies ChatSource;
}

let source: ChatSource;
let visit: TagChatSessionState;

function follow(next: ChatSource) {
  source = next;
  visit = goOn(visit, source, 1_000);
}

function act(...actions: TagChatAction[]) {
  for (const action of actions) {
    if (!visit.open) throw new Error('Nothing is open.');
    const { entry, conversation } = visit.open;
    const result = reduceTagChat(conversation, action, chatContext(visit, source));
    visit = withConversation(visit, result.conversation);
    if (result.effect?.type === 'postpone') visit = withPostponed(visit);
    if (result.effect?.type === 'save') {
      const { opened, answers, reasons } = result.conversation;
      const before = copyProductAttributes(entry.product);
      const saved = { entry, opened, answers, reasons, change: { before, after: before } };
      visit = withSaved(visit, { ...saved, savedAt: source.data.readAt + 1 });
    }
    visit = goOn(visit, source, 1_000);
  }
}

const summer: TagChatAction = { type: 'choose', group: 'season', values: ['summer'] };
const linen: TagChatAction = { type: 'choose', group: 'fabric', values: ['лён'] };
const openName = () => visit.open?.conversation.productName;
const openAnswers = () => visit.open?.conversation.answers;

const shirts: Goods[] = [
  { name: 'Рубашка А', stock: 30 },
  { name: 'Рубашка Б', stock: 20 },
];

beforeEach(async () => {
  visit = beginVisit(memory, new Map());
  follow(await catalogOf(shirts));
});

test.each([
  ['whose last piece is sold', { stock: 0 }],
  ['that is archived', { isArchived: true }],
])('a product %s in the middle of its questions can still be saved', async (_what, change) => {
  act(summer, linen);
  const before = visit.open?.conversation;
  follow(await catalogOf([{ name: 'Рубашка А', ...change }, { name: 'Рубашка Б' }]));
  expect(visit.open?.conversation).toBe(before);
  act({ type: 'save' });
  expect(visit.saved).toMatchObject([{ answers: { season: ['summer'], fabric: 'лён' } }]);
  expect(openName()).toBe('Рубашка Б');
});

test('a product that was merged meanwhile gives way', async () => {
  act(summer);
  follow(
    await catalogOf([
      { name: 'Рубашка А', changes: { mergedIntoProductId: sampleId(2) } },
      { name: 'Рубашка Б' },
    ]),
  );
  expect(openName()).toBe('Рубашка Б');
});

test('the answers of a postponed product stand when it comes up again', () => {
  act(summer, linen, { type: 'postpone' });
  expect(openName()).toBe('Рубашка Б');
  expect(visit.memory.postponedIds).toEqual([sampleId(1)]);
  act(summer, { type: 'save' });
  expect(openName()).toBe('Рубашка А');
  expect(openAnswers()).toMatchObject({ season: ['summer'], fabric: 'лён' });
  expect(visit.open?.conversation.queue).not.toContain('season');
  act({ type: 'save' });
  expect(visit).toMatchObject({ open: null, finishedAt: 1_000, memory: { postponedIds: [] } });
});

test('what another owner has answered joins the answers of a product that was left', async () => {
  act(summer, { type: 'choose', group: 'garmentType', values: ['dress'] }, { type: 'postpone' });
  const changes = {
    seasons: ['winter' as const],
    garmentType: 'tshirt' as const,
    tags: ['fabric:лён'],
    tagsConfirmedAt: 9,
  };
  visit = beginVisit(memory, visit.kept);
  follow(await catalogOf([{ name: 'Рубашка А', changes }], { focusProductId: sampleId(1) }));
  expect(openAnswers()).toMatchObject({ season: ['winter', 'summer'], garmentType: 'dress', fabric: 'лён' });
});

test('what was postponed in an earlier visit comes last', async () => {
  visit = beginVisit({ ...memory, postponedIds: [sampleId(1)] }, new Map());
  follow(await catalogOf([...shirts, { name: 'Рубашка В', stock: 5 }]));
  const names = upcomingProducts(visit, source).map(({ product }) => product.modelName);
  expect([openName(), ...names]).toEqual(['Рубашка Б', 'Рубашка В', 'Рубашка А']);
});

test('a product whose tags the server refuses comes up again, with its answers', async () => {
  act(summer, linen, { type: 'save' });
  // Read before the save: it tells nothing of it.
  follow(await catalogOf(shirts, { readAt: 1 }));
  expect(visit.saved).toHaveLength(1);
  follow(
    await catalogOf([{ name: 'Рубашка А', changes: { tagsConfirmedAt: 5 } }, { name: 'Рубашка Б' }], {
      readAt: 6,
    }),
  );
  expect(visit.saved).toHaveLength(1);
  follow(await catalogOf(shirts, { readAt: 7 }));
  expect(visit).toMatchObject({ saved: [], canReopenLastSave: false });
  act(summer, { type: 'save' });
  expect(openName()).toBe('Рубашка А');
  expect(openAnswers()).toMatchObject({ season: ['summer'], fabric: 'лён' });
  act({ type: 'save' });
  expect(visit.open).toBeNull();
});

test('the last save taken back opens the product as it was, and its successor keeps its answers', () => {
  act(summer, linen, { type: 'save' }, summer);
  const last = visit.saved.at(-1);
  if (last) visit = withReopened({ ...visit, isReopening: true }, last, source);
  expect(openName()).toBe('Рубашка А');
  expect(visit.open?.conversation).toMatchObject({
    queue: [],
    answers: { season: ['summer'], fabric: 'лён' },
  });
  act({ type: 'save' });
  expect(openName()).toBe('Рубашка Б');
  expect(openAnswers()).toMatchObject({ season: ['summer'] });
});

test('one product alone: its own tags are shown, and after the save there is nothing left', async () => {
  visit = beginVisit(memory, new Map());
  const tagged = { tagsConfirmedAt: 9, seasons: ['winter' as const], tags: ['fabric:флис'] };
  follow(await catalogOf([{ name: 'Куртка', stock: 0, changes: tagged }], { focusProductId: sampleId(1) }));
  expect(visit.open?.conversation).toMatchObject({
    queue: [],
    answers: { season: ['winter'], fabric: 'флис' },
    log: [{ note: { type: 'review' } }],
  });
  act({ type: 'save' });
  expect(visit.open).toBeNull();
});
