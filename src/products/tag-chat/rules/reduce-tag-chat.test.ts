import { describe, expect, test } from 'vitest';
import { hintForQuestion } from './hints';
import { savedProduct, talkAbout } from './talk-fixtures';

describe('questions', () => {
  test('from nothing known to the save', () => {
    const talk = talkAbout('5566');
    const asked = ['зима', 'брюки', 'трубы', 'флис', 'карманы', '42-56'].map((text) => {
      const { question } = talk;
      talk.say(text);
      return question;
    });
    expect(asked).toEqual(['season', 'garmentType', 'cut', 'fabric', 'details', 'size']);
    expect(talk.say('все верно')).toMatchObject({
      type: 'save',
      input: {
        seasons: ['winter'],
        garmentType: 'pants',
        sizeRuns: ['42–56'],
        tags: ['cut:трубы', 'fabric:флис', 'details:с карманами'],
      },
    });
  });

  test('the cut is dropped with the trousers, and not asked again', () => {
    const talk = talkAbout('Брюки');
    talk.say('лето');
    expect(talk.question).toBe('cut');
    talk.act({ type: 'choose', group: 'garmentType', values: ['skirt'] });
    expect(talk.question).toBe('fabric');
    talk.act({ type: 'choose', group: 'garmentType', values: ['pants'] });
    expect(talk.question).toBe('fabric');
  });

  test.each([
    ['без зимы', 'season'],
    ['без флиса', 'fabric'],
    ['без карманов', null],
  ])('%s: asked next is %s', (text, question) => {
    const talk = talkAbout('Куртка');
    talk.say('зима, флис, карманы, 42-56', text);
    expect(talk.question).toBe(question);
  });

  test.each([
    ['зима, флис', 'не надо', 'size'],
    ['зима, флис, карманы', 'стандарт', null],
  ])('after «%s» the answer «%s» is enough', (before, text, question) => {
    const talk = talkAbout('Куртка');
    talk.say(before, text);
    expect(talk.question).toBe(question);
  });

  test('choosing what is there confirms it', () => {
    const talk = talkAbout('Куртка');
    talk.say('зима, флис, карманы, 42-56');
    const { undo } = talk.conversation;
    talk.act({ type: 'edit', group: 'fabric' });
    talk.act({ type: 'choose', group: 'fabric', values: ['флис'] });
    expect([talk.question, talk.conversation.undo]).toEqual([null, undo]);
  });

  test.each(['дальше', 'готово', 'следующий товар', 'карманы'])('ticked details count for «%s»', (text) => {
    const talk = talkAbout('Куртка');
    talk.say('зима, флис');
    talk.act({ type: 'togglePick', value: 'с поясом' });
    talk.say(text);
    expect(talk.conversation.answers.details).toContain('с поясом');
  });

  test.each(['дальше', 'готово'])('so does the last tick taken away, for «%s»', (text) => {
    const talk = talkAbout('Куртка');
    talk.say('зима, карманы');
    talk.act({ type: 'edit', group: 'details' });
    talk.act({ type: 'togglePick', value: 'с карманами' });
    talk.say(text);
    expect(talk.known).toBe('winter | jacket');
  });
});

describe('a reply to the open question', () => {
  test.each([
    ['season', '', 'да', 'chooseOrType'],
    ['season', '', 'нет', 'chooseOwn'],
    ['season', '', 'не знаю', 'noSeason'],
    ['season', '', 'готово', 'noSeasonSave'],
    ['season', '', 'сохрани', 'noSeasonSave'],
    ['season', '', 'спасибо', 'thanks'],
    ['season', '', 'какие варианты', 'helpShown'],
    ['season', '', 'как у прошлого', 'copyNoPrevious'],
    ['season', '', 'как у 777', 'copyMissing'],
    ['fabric', 'зима', 'не хб', 'withoutThis'],
    ['fabric', 'зима', 'без карманов', 'alreadyAbsent'],
    ['fabric', 'зима', 'зимняя', 'alreadySet'],
    [null, 'зима, флис, карманы, 42-56', 'нет', 'whatToChange'],
    [null, 'зима, флис, карманы, 42-56', 'не всё верно', 'whatToChange'],
    [null, 'зима, флис, карманы, 42-56', 'пропусти', 'nextHint'],
    [null, 'зима, флис, карманы, 42-56', 'помощь', 'helpSummary'],
  ])('%s after «%s»: «%s» → %s', (question, before, text, note) => {
    const talk = talkAbout('Куртка');
    if (before) talk.say(before);
    expect(talk.question).toBe(question);
    expect(talk.say(text)).toBeNull();
    expect(talk.notes.at(-1)).toBe(note);
  });

  test('a hint is taken with "да" and refused with "нет"', () => {
    const agreed = talkAbout('Куртка лён');
    agreed.say('да');
    expect(agreed.known).toBe('summer | jacket | лён');
    const refused = talkAbout('Куртка лён');
    refused.say('не подходит');
    expect(refused.notes).toEqual(['rejectedHint']);
    expect(hintForQuestion(refused.conversation, refused.context, 'season')).toBeNull();
  });

  test('the cut of the same model is suggested', () => {
    const catalog = [savedProduct('3114 Люкс', { cut: 'трубы' })];
    const talk = talkAbout('3114 Барби', { context: { catalog } });
    talk.say('зима', 'брюки', 'да');
    expect(talk.known).toBe('winter | pants | трубы | барби');
  });
});

describe('taking back', () => {
  test('"отмени" brings back answers and questions as they stood; taught words stay', () => {
    const talk = talkAbout('Куртка');
    talk.say('зима');
    const { answers, reasons, queue } = talk.conversation;
    talk.say('ткань болонь', 'новое', 'отмени');
    expect(talk.conversation).toMatchObject({ answers, reasons, queue });
    expect(talk.conversation.log).toContainEqual(
      expect.objectContaining({ kind: 'changes', reverted: true }),
    );
    talk.say('болонь');
    expect(talk.conversation.answers.fabric).toBe('болонь');
  });

  test('with nothing left to take back, the last save is', () => {
    expect(talkAbout('Куртка', { context: { canReopenLastSave: true } }).say('отмени')).toEqual({
      type: 'reopenLastSave',
    });
    const first = talkAbout('Куртка');
    expect([first.say('отмени'), first.notes]).toEqual([null, ['nothingToUndo']]);
  });

  test('one value of a change', () => {
    const talk = talkAbout('Куртка');
    talk.say('флис, карманы, пояс', 'хб');
    const [told, changed] = talk.conversation.log.flatMap((entry, logIndex) =>
      entry.kind === 'changes' ? { logIndex, applied: entry.applied } : [],
    );
    talk.act({ type: 'revert', logIndex: told!.logIndex, change: told!.applied[1]! });
    expect(talk.known).toBe('jacket | хб | с поясом');
    const newFabric = { type: 'revert', logIndex: changed!.logIndex, change: changed!.applied[1]! } as const;
    talk.act(newFabric);
    talk.act(newFabric);
    expect(talk.known).toBe('jacket | флис | с поясом');
    expect(talk.conversation.log[changed!.logIndex]).toMatchObject({ applied: [] });
    expect(talk.notes).toEqual(['removedValue', 'restoredValue']);
  });
});

test('a copy fills what is empty, and gives no skirt the cut of trousers', () => {
  const previous = savedProduct('Клёш', {
    season: ['winter'],
    garmentType: 'pants',
    cut: 'клёш',
    fabric: 'хб',
  });
  const skirt = talkAbout('Юбка софт', { context: { previous } });
  skirt.say('как у прошлого', 'как у прошлого');
  expect(skirt.known).toBe('winter | skirt | софт');
  expect(skirt.notes).toEqual(['copyNothing']);
});

describe('words that are not clear', () => {
  test('a misspelt one is learned when he agrees, else he says what it is', () => {
    const agreed = talkAbout('Куртка');
    agreed.say('зима', 'кошимир', 'да');
    expect(agreed.known).toBe('winter | jacket | кашемир');
    expect(agreed.conversation.learned).toEqual([{ group: 'fabric', value: 'кашемир', word: 'кошимир' }]);
    const refused = talkAbout('Куртка');
    refused.say('кошимир');
    refused.act({ type: 'rejectFuzzy' });
    expect(refused.conversation.pending).toMatchObject({ step: 'group', word: 'кошимир' });
  });

  test.each([
    ['и то, и другое', 'winter | jacket | утеплённые'],
    ['утеплённые, софт', 'jacket | софт | утеплённые'],
    ['зимняя', 'winter | jacket'],
    ['лето', 'summer | jacket'],
  ])('"тёплая", then «%s»', (text, known) => {
    const talk = talkAbout('Куртка');
    talk.say('тёплая', text);
    expect([talk.known, talk.conversation.pending]).toEqual([known, null]);
  });

  test('a new word is taught by taps as by words', () => {
    const typed = talkAbout('Куртка');
    typed.say('Болонь', 'ткань', 'новое');
    const tapped = talkAbout('Куртка');
    tapped.say('Болонь');
    tapped.act({ type: 'learnGroup', group: 'fabric' });
    tapped.act({ type: 'learnValue', value: 'Болонь' });
    expect([typed.known, tapped.known]).toEqual(['jacket | болонь', 'jacket | болонь']);
  });

  test('whatever was pasted becomes no longer than a tag can be', () => {
    const talk = talkAbout('Куртка');
    talk.say('ы'.repeat(200), 'ткань', 'новое');
    expect(talk.conversation.answers.fabric).toHaveLength(60);
  });

  test('beside an answer it is only told, and can be taught then', () => {
    const talk = talkAbout('Куртка');
    talk.say('зима, стразы');
    expect(talk.conversation.log.at(-1)).toMatchObject({ note: { words: ['стразы'] }, teach: 'стразы' });
    talk.act({ type: 'teach', word: 'стразы' });
    talk.act({ type: 'learnGroup', group: 'ignore' });
    expect(talk.notes.at(-1)).toBe('ignoredWord');
    const before = talk.conversation;
    talk.act({ type: 'teach', word: 'Стразы' });
    expect(talk.conversation).toBe(before);
  });
});

describe('a value of his own', () => {
  const submit = (text: string, ...before: string[]) => {
    const talk = talkAbout('Брюки');
    talk.say('зима', ...before);
    talk.act({ type: 'openCustom' });
    talk.act({ type: 'setCustomDraft', text });
    return { talk, effect: talk.act({ type: 'submitCustom' }) };
  };

  test.each([
    ['Дудочки', 'winter | pants | дудочки', 1],
    ['скини', 'winter | pants | скини', 1],
    ['клеш', 'winter | pants | клёш', 0],
    ['нет', 'winter | pants', 0],
    ['не знаю', 'winter | pants', 0],
  ])('%s → %s', (text, known, learnedWords) => {
    const { talk } = submit(text);
    expect([talk.known, talk.conversation.learned.length]).toEqual([known, learnedWords]);
    expect(talk.question).toBe('fabric');
  });

  test('its field closes when the season must be answered first', () => {
    const talk = talkAbout('Брюки');
    talk.say('поменяй ткань');
    talk.act({ type: 'openCustom' });
    talk.say('сохрани');
    expect([talk.question, talk.conversation.customOpen]).toEqual(['season', false]);
  });

  test('a command does what it does below', () => {
    expect(submit('следующий товар').effect).toMatchObject({ type: 'save' });
  });

  test.each([
    ['42-56 и 58-62', ['42–56', '58–62']],
    ['до  колена', ['до колена']],
    ['все размеры', ['все размеры']],
  ])('sizes: %s', (text, size) => {
    expect(submit(text, 'трубы, хб, карманы').talk.conversation.answers.size).toEqual(size);
  });
});

test('while it is being saved, only the custom field can be typed in', () => {
  const talk = talkAbout('Куртка');
  talk.say('зима', 'сохрани');
  const saving = talk.conversation;
  talk.say('лето');
  talk.act({ type: 'choose', group: 'season', values: ['summer'] });
  expect(talk.conversation).toBe(saving);
  talk.act({ type: 'setCustomDraft', text: 'а' });
  expect(talk.conversation.customDraft).toBe('а');
});

test('what means nothing is refused', () => {
  const talk = talkAbout('Куртка');
  const before = talk.conversation;
  talk.say('   ');
  talk.act({ type: 'choose', group: 'season', values: ['spring'] });
  talk.act({ type: 'togglePick', value: 'с поясом' });
  talk.act({ type: 'confirmPicks' });
  talk.act({ type: 'chooseAmbiguous', optionIndex: 0 });
  expect(talk.conversation).toBe(before);
});
