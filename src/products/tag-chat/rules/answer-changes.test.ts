/*
 * Runs mergeAnswerChanges over a table of starting answers and changes. Each row is checked twice:
 * knownOf turns the merged answers into text, and the applied changes are written out in their
 * order, so a changed order fails too.
 */
import { expect, test } from 'vitest';
import { mergeAnswerChanges } from './answer-changes';
import { emptyTagAnswers, type TagAnswerGroup, type TagAnswers } from './answers';
import { knownOf } from './talk-fixtures';
import type { ChangeMode } from './words/message-grammar';
import type { TagChange } from './words/parse-message';

/**
 * Makes one change per value and keeps their order, on which the season rows depend.
 */
const set = (group: TagAnswerGroup, ...values: string[]) =>
  values.map((value): TagChange => ({ op: 'set', group, value }));
const remove = (group: TagAnswerGroup, value: string): TagChange => ({ op: 'remove', group, value });

// After the title come the answers, the changes, the mode for all groups, the expected answers and
// the expected changes. An empty last column means that nothing was applied, as with the sixth
// detail, which the limit of five cuts off.
test.each<[string, Partial<TagAnswers>, TagChange[], ChangeMode | null, string, string]>([
  [
    'seasons are replaced',
    { season: ['winter'] },
    set('season', 'summer'),
    null,
    'summer',
    '+summer −winter',
  ],
  ['unless one joins', { season: ['winter'] }, set('season', 'demi'), 'add', 'winter + demi', '+demi'],
  ['all seasons last', {}, set('season', 'summer', 'all-season'), null, 'all-season', '+all-season'],
  ['all seasons first', {}, set('season', 'all-season', 'summer'), null, 'summer', '+summer'],
  ['details join', { details: ['a'] }, set('details', 'b'), null, 'a + b', '+b'],
  [
    'a sixth detail',
    { details: ['a', 'b', 'c', 'd', 'e'] },
    set('details', 'f'),
    null,
    'a + b + c + d + e',
    '',
  ],
  ['one fabric', { fabric: 'хб' }, set('fabric', 'софт', 'барби'), 'add', 'барби', '−хб +барби'],
  ['another fabric taken away', { fabric: 'хб' }, [remove('fabric', 'софт')], null, 'хб', ''],
  [
    'a group cleared and set',
    { details: ['a', 'b'] },
    [{ op: 'clear', group: 'details', value: null }, ...set('details', 'c')],
    null,
    'c',
    '+c −a −b',
  ],
])('%s', (_, answers, changes, all, known, applied) => {
  const merged = mergeAnswerChanges({ ...emptyTagAnswers, ...answers }, changes, { all });
  expect(knownOf(merged.answers)).toBe(known);
  // The minus here is the sign − and not a hyphen, as in the table.
  expect(merged.applied.map(({ op, value }) => (op === 'add' ? '+' : '−') + value).join(' ')).toBe(applied);
});
