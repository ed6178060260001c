import { expect, test } from 'vitest';
import { sampleProduct } from '../../../domain/commands/sample-records';
import { emptyTagAnswers } from './answers';
import { hintForQuestion } from './hints';
import { knownOf, talkAbout } from './talk-fixtures';

test.each([
  ['3114 Барби', 'Брюки', 'pants | барби'],
  ['2345 Лён', 'Рубашки', 'shirt | лён'],
  ['Куртка осень-зима', null, 'demi + winter | jacket'],
  ['Брюки с карманами на резинке', null, 'pants | с карманами + на резинке'],
  ['Софт барби 42-56', null, 'софт'],
  ['Кармен', null, ''],
  ['Джокер', null, ''],
  ['Каприз', null, ''],
])('%s, category %s: known are %s', (modelName, category, known) => {
  expect(talkAbout(modelName, { product: { category } }).known).toBe(known);
});

test('what most products are is a hint, not an answer', () => {
  const shirt = sampleProduct({
    id: '5b0e8f5c-0000-4000-8000-000000000001',
    garmentType: 'shirt',
    sizeRuns: ['42–56'],
    tagsConfirmedAt: 1,
  });
  const talk = talkAbout('Kids Soft', { others: [shirt] });
  talk.say('лето');
  expect(talk.question).toBe('garmentType');
  expect(hintForQuestion(talk.conversation, talk.context, 'garmentType')).toEqual({
    group: 'garmentType',
    value: 'shirt',
    reason: { kind: 'catalogDefault' },
  });
  expect(hintForQuestion(talk.conversation, talk.context, 'size')?.value).toBe('42–56');
});

test('tags that the product has come before its name; its sizes come from its variants', () => {
  const product = { tags: ['fabric:креп', 'Хит'], seasons: ['summer' as const] };
  const talk = talkAbout('Софт', { product, sizes: ['42-56', '58-62'] });
  expect(talk.known).toBe('summer | креп | 42–56 + 58–62');
  expect(talk.act({ type: 'save' })).toMatchObject({ input: { tags: ['fabric:креп', 'Хит'] } });
});

test('earlier answers stand: a saved product opens at its summary, of one that was left the rest is asked', () => {
  const answers = { ...emptyTagAnswers, season: ['winter' as const], fabric: 'флис' };
  const earlier = { opened: {}, answers, reasons: {} };
  const saved = talkAbout('Софт', { earlier: { ...earlier, openAt: 'summary' } });
  const left = talkAbout('Софт', { earlier: { ...earlier, openAt: 'questions' } });
  expect([saved.question, saved.conversation.log]).toEqual([null, []]);
  expect([left.question, knownOf(left.conversation.answers)]).toEqual(['garmentType', 'winter | флис']);
});
