import { describe, expect, it } from 'vitest';
import { sampleFinalizedDraft, sampleId } from '../commands/sample-records';
import { extractSchemaIssues } from '../text/schema-issues';
import { saleDraftSchema } from './sale-drafts';
import { transferDraftSchema } from './transfer-drafts';

describe('sale draft', () => {
  const lineOf = (number: number) => ({
    id: sampleId(number),
    variantId: sampleId(4),
    itemLabel: 'Куртка',
    quantity: 1,
    lineTotal: 0,
  });
  const linesOf = (count: number) => Array.from({ length: count }, (_none, index) => lineOf(index + 100));
  const isValid = (lines: unknown[]) =>
    saleDraftSchema.safeParse({ ...sampleFinalizedDraft(), lines }).success;

  it('fills in what older lines lack', () => {
    const draft = saleDraftSchema.parse({ ...sampleFinalizedDraft(), lines: [lineOf(100)] });
    expect(draft.lines[0]).toMatchObject({
      colorNote: null,
      baseUnitPrice: 0,
      finalUnitPrice: 0,
      unitDiscount: 0,
    });
  });

  it('holds 300 different lines', () => {
    expect(isValid(linesOf(300))).toBe(true);
    expect(isValid(linesOf(301))).toBe(false);
    expect(isValid([lineOf(100), lineOf(100)])).toBe(false);
  });

  it('corrects sales, not returns', () => {
    const correction = sampleFinalizedDraft({ correctionSourceSaleId: sampleId(6) });
    expect(saleDraftSchema.safeParse(correction).success).toBe(true);
    const { error } = saleDraftSchema.safeParse({ ...correction, saleType: 'return' });
    expect(extractSchemaIssues(error)).toMatchObject([
      { code: 'saleDraft.returnCorrection', path: ['correctionSourceSaleId'] },
    ]);
  });
});

describe('transfer draft', () => {
  const line = {
    id: sampleId(50),
    variantId: sampleId(4),
    fromLocationId: sampleId(51),
    toLocationId: sampleId(52),
    quantity: 5,
    pickedQuantity: 5,
    status: 'picked',
    note: null,
  };
  const draft = {
    id: sampleId(53),
    storeId: null,
    status: 'draft',
    title: 'На точку',
    note: null,
    lines: [line],
    createdAt: 1,
    updatedAt: 1,
    completedAt: null,
    completedTransferGroupId: null,
    deletedAt: null,
  };
  const completer = {
    completedByUserId: sampleId(54),
    completedByUsername: 'Aziz',
    completedByRole: 'owner',
  };

  it.each([draft, { ...draft, ...completer }])('is kept as it is', (valid) => {
    expect(transferDraftSchema.parse(valid)).toEqual(valid);
  });

  it.each([
    [
      { lines: [{ ...line, pickedQuantity: 6 }] },
      'transferDraft.pickedExceedsPlanned',
      'lines.0.pickedQuantity',
    ],
    [
      { lines: [{ ...line, toLocationId: sampleId(51) }] },
      'transferDraft.sameLocation',
      'lines.0.toLocationId',
    ],
    [{ completedByMembershipId: sampleId(55) }, 'transferDraft.incompleteCompleter', 'completedByUserId'],
    [{ ...completer, completedByRole: null }, 'transferDraft.incompleteCompleter', 'completedByUserId'],
  ])('may not hold %j', (changes, code, path) => {
    const issues = extractSchemaIssues(transferDraftSchema.safeParse({ ...draft, ...changes }).error);
    expect(issues.map((issue) => [issue.code, issue.path.join('.')])).toEqual([[code, path]]);
  });
});
