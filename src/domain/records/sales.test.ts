import { describe, expect, it } from 'vitest';
import { sampleId, sampleSale, sampleSaleLine, sampleVoidedSales } from '../commands/sample-records';
import { extractSchemaIssues } from '../text/schema-issues';
import { type Sale, saleLineSchema, saleSchema } from './sales';

const codesOf = (sale: unknown) =>
  extractSchemaIssues(saleSchema.safeParse(sale).error).map(({ code, path }) => [code, ...path]);
const { originalSale: voided, reversalSale: reversal } = sampleVoidedSales();
const author = { finalizedByUsername: 'Aziz', finalizedByRole: 'seller' } as const;

describe('sale', () => {
  it.each<[string, Sale]>([
    ['finalized, without an author', sampleSale()],
    ['by an author known only on this device', sampleSale(author)],
    ['correcting a debt entry', sampleSale({ originType: 'opening-balance', correctsSaleId: sampleId(30) })],
    ['voided', voided],
    ['reversing a voided one', reversal],
  ])('may be %s', (_name, sale) => {
    expect(saleSchema.parse(sale)).toEqual(sale);
  });

  it.each<[Partial<Sale>, ...string[][]]>([
    [{ finalizedByUserId: sampleId(2) }, ['sale.missingFinalizerName', 'finalizedByUsername']],
    [{ finalizedByUsername: 'Aziz' }, ['sale.localFinalizerMissingRole', 'finalizedByRole']],
    [
      { ...author, finalizedByMembershipId: sampleId(2) },
      ['sale.membershipMissingUser', 'finalizedByMembershipId'],
    ],
    [{ correctsSaleId: sampleSale().id }, ['sale.selfCorrection', 'correctsSaleId']],
    [{ saleType: 'return', correctsSaleId: sampleId(30) }, ['sale.invalidCorrectionLink', 'correctsSaleId']],
    [{ voidReason: 'other' }, ['sale.finalizedHasVoidFields', 'status']],
    [
      { status: 'voided', voidsSaleId: sampleId(30) },
      ['sale.voidedMissingReversal', 'voidedBySaleId'],
      ['sale.voidedIsReversal', 'voidsSaleId'],
      ['sale.voidedMissingReason', 'voidReason'],
    ],
    [
      {
        status: 'void-reversal',
        correctsSaleId: sampleId(30),
        voidedBySaleId: sampleId(31),
        debtRemaining: 1,
      },
      ['sale.reversalIsCorrection', 'correctsSaleId'],
      ['sale.reversalMissingSource', 'voidsSaleId'],
      ['sale.reversalMarkedVoided', 'voidedBySaleId'],
      ['sale.reversalMissingReason', 'voidReason'],
      ['sale.reversalCreatesDebt', 'debtRemaining'],
    ],
  ])('may not hold %j', (changes, ...issues) => {
    expect(codesOf(sampleSale(changes))).toEqual(issues);
  });
});

it('reads lines from before costs were kept, and lines sold at a loss', () => {
  const { costTotal, profitTotal, ...old } = sampleSaleLine();
  expect(saleLineSchema.parse(old)).toEqual({ ...old, costTotal: 0, profitTotal: 0 });
  expect(saleLineSchema.safeParse(sampleSaleLine({ profitTotal: -5_000 })).success).toBe(true);
});
