import { describe, expect, test } from 'vitest';
import type { LearnedTagWord } from './lexicon';
import { parseTagChatMessage, type TagChatParseOptions } from './parse-message';

/** "+cut клёш", "−season winter", "×cut" for a group that is cleared, then what else the message says. */
function read(text: string, options?: TagChatParseOptions<{ name: string }>): string {
  const parse = parseTagChatMessage(text, options);
  const signs = { set: '+', remove: '−', clear: '×' };
  return [
    ...parse.changes.map(({ op, group, value }) => [signs[op] + group, value ?? []].flat().join(' ')),
    ...Object.entries(parse.modes).flatMap(([group, mode]) => (mode ? `${group}=${mode}` : [])),
    ...parse.commands.map((command) => `!${command}`),
    ...parse.ambiguous.map(({ id, word }) => `${id}? ${word}`),
    ...parse.fuzzy.map(({ word, group, value }) => `${word} ≈ ${group} ${value}`),
    ...parse.unknown.map((word) => `?${[word, parse.unknownGroups.get(word) ?? []].flat().join(' ')}`),
    ...parse.edits.map((group) => `edit ${group}`),
    ...(parse.copyFrom ? [`like ${parse.copyFrom.name}`] : []),
    ...(parse.copyMissing ? [`no model ${parse.copyMissing}`] : []),
  ].join(', ');
}

describe('answers', () => {
  test.each([
    ['', ''],
    ['зимние, клёш, хб', '+season winter, +cut клёш, +fabric хб'],
    ['ЛЁН Х / Б', '+fabric лён, +fabric хб'],
    ['qishki, baxmal', '+season winter, +fabric вельвет'],
    ['осень и весна', '+season demi'],
    // A Latin "e" from the other keyboard.
    ['лeто', '+season summer'],
    ['юбка', '?юбка'],
    ['джинсы', '+fabric джинса'],
    ['брюки женские', ''],
    ['момент', ''],
  ])('%s → %s', (text, expected) => {
    expect(read(text)).toBe(expected);
  });

  test.each([
    ['без карманов и молнии', '−details с карманами, −details на молнии'],
    ['карманов нет', '−details с карманами'],
    ['ни карманов, ни пояса', '−details с карманами, −details с поясом'],
    ['нет карманов', '−details с карманами'],
    ['карманы не нужны', '−details с карманами'],
    ['зима не подходит', '−season winter'],
    ['нет лето', '+season summer'],
    ['лето нет', '−season summer'],
    ['нет сезона', '!no'],
    ['без сезона', '×season'],
    ['убери фасон', '×cut'],
    ['поменяй зиму на лето', '−season winter, +season summer'],
    ['поменяй ткань на хб', '+fabric хб'],
    ['не теплые', ''],
    ['нет теплые', '!no'],
    ['нет, теплые', 'warm? теплые'],
    ['теплые', 'warm? теплые'],
    ['широкие', 'cut? широкие'],
  ])('taken away or not: %s → %s', (text, expected) => {
    expect(read(text)).toBe(expected);
  });

  test.each([
    ['и лето', '+season summer, all=add, season=add'],
    ['тоже лето', '+season summer, all=add'],
    ['только лето', '+season summer, all=replace'],
    ['не только зима', '+season winter, all=add'],
    ['faqat yozgi', '+season summer, all=replace'],
    ['зима и лето', '+season winter, +season summer'],
    ['лето и на резинке', '+season summer, +details на резинке, details=add'],
  ])('added or replaced: %s → %s', (text, expected) => {
    expect(read(text)).toBe(expected);
  });

  test.each([
    ['поменяй фасон', 'edit cut'],
    ['какие ткани', 'edit fabric'],
    ['какая ткань и фасон?', 'edit fabric, edit cut'],
  ])('a group to open: %s → %s', (text, expected) => {
    expect(read(text)).toBe(expected);
  });

  test('a garment is an answer only when the type is spoken of', () => {
    const onTypeQuestion = (text: string) => read(text, { expect: 'garmentType' });
    expect(onTypeQuestion('юбка')).toBe('+garmentType skirt');
    expect(onTypeQuestion('джинсы')).toBe('+garmentType jeans');
    expect(onTypeQuestion('свитшот')).toBe('+garmentType hoodie');
    expect(onTypeQuestion('koʻylak')).toBe('+garmentType shirt');
    expect(onTypeQuestion('спортивный костюм')).toBe('+garmentType tracksuit');
    expect(read('тип платье')).toBe('+garmentType dress');
  });
});

describe('misspelt and unknown words', () => {
  test.each([
    ['кашимир', '+fabric кашемир'],
    ['кошимир', 'кошимир ≈ fabric кашемир'],
    ['флиз', 'флиз ≈ fabric флис'],
    ['не флиз', ''],
    // As near to "зима" as to "замша".
    ['зама', '?зама'],
    ['Ткань ПИКЕ', '?ПИКЕ fabric'],
    ['пике, ткань', '?пике'],
  ])('%s → %s', (text, expected) => {
    expect(read(text)).toBe(expected);
  });

  test('a name is taken at its word', () => {
    expect(read('Кармен, Джокер, Каприз', { exactOnly: true })).toBe('?Кармен, ?Джокер, ?Каприз');
  });

  const learned: LearnedTagWord[] = [
    { group: 'fabric', value: 'пике', word: 'пике' },
    { group: 'cut', value: 'палаццо', word: 'широкие' },
    { group: 'fabric', value: 'джинсовка', word: 'джинсовка' },
    { group: 'fabric', value: 'эко мех', word: 'эко мех' },
    { group: 'fabric', value: 'нет', word: 'нет' },
    { group: 'style', value: 'летние', word: 'летние' },
  ];

  test.each([
    ['пике', '+fabric пике'],
    ['широкие', '+cut палаццо'],
    ['джинсовка', '+fabric джинсовка'],
    ['зима, Эко-мех', '+season winter, +fabric эко мех'],
    ['нет', '!no'],
    ['летние трубы', '+season summer, +cut трубы'],
  ])('taught words: %s → %s', (text, expected) => {
    expect(read(text, { learned })).toBe(expected);
  });

  test('a word that is no tag is passed over', () => {
    expect(read('пике', { ignored: ['Пике'] })).toBe('');
  });
});

describe('commands', () => {
  test.each([
    ['да', '!yes'],
    ['+', '!yes'],
    ['👍🏻', '!yes'],
    ['да нет', '!no'],
    ['да конечно все верно спасибо', ''],
    ['да, зима', '+season winter'],
    ['что?', '!help'],
    ['пике?', '?пике'],
    ['пропусти товар', '!later, !skip'],
    ['следующий товар', '!nextProduct, !next'],
    ['yoʼq', '!no'],
    ["yo'q", '!no'],
    ['yoq', '!no'],
    ['как у прошлого, только лето', '+season summer, all=replace, !copyPrevious'],
    ['да, все верно', '!yes'],
    ['сохрани', '!yes'],
    ['это все', '!yes'],
    ['не знаю', '!skip'],
    ['не сейчас', '!later'],
    ['не всё верно', '!no'],
    ['не сохраняй', '!no'],
    ['не готово', '!no'],
    ['не совсем верно', '!no'],
    ['не подходит', '!no'],
    ['yaxshi emas', '!no'],
  ])('%s → %s', (text, expected) => {
    expect(read(text)).toBe(expected);
  });
});

describe('a product to copy from', () => {
  const catalog = ['1234 брюки клёш', '5678 юбка', '1234 куртка'].map((name) => ({ name }));

  test.each([
    ['как у 1234', 'like 1234 брюки клёш'],
    ['как 5678', 'like 5678 юбка'],
    ['как у юбки', 'like 5678 юбка'],
    ['как у 1234 куртки', 'like 1234 куртка'],
    ['как у 1234 юбки', '?юбки, like 1234 брюки клёш'],
    ['как у 1234 зима', '+season winter, like 1234 брюки клёш'],
    ['как у 999', 'no model 999'],
    ['как у прошлого', '!copyPrevious'],
  ])('%s → %s', (text, expected) => {
    expect(read(text, { catalog })).toBe(expected);
  });

  test('without products the model is missing, without a catalogue nothing is copied', () => {
    expect(read('как у 1234', { catalog: [] })).toBe('no model 1234');
    expect(read('как у 1234')).toBe('');
  });
});
