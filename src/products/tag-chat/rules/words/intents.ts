// What a message wants the chat to do, beside what it tells of the product.
import { listItems, normalizeTagChatText } from './chat-text';

const phraseLists = {
  copyPrevious:
    'как у прошлого|как у предыдущего|как прошлый|как предыдущий|как прошлые|как предыдущие|то же самое|' +
    'тоже самое|как в прошлый раз|такие же|такой же|такие же как прошлые|такой же как прошлый|oldingidek',
  help:
    'помощь|помоги|подскажи|варианты|какие варианты|какие есть|что есть|что писать|что можно|список|' +
    'покажи все|покажи варианты|все варианты|другие|другое|еще|yordam|variantlar',
  undo: 'отмена|отмени|отменить|назад|верни|вернуть|верни как было|bekor|ortga|orqaga',
  nextProduct: 'следующий товар|к следующему|к следующему товару|следующая модель|keyingi tovar',
  later: 'потом|позже|не сейчас|пропусти товар|keyin|keyinroq',
  next: 'дальше|далее|следующий|следующий вопрос|next|keyingi|keyingisi',
  skip:
    'пропусти|пропустить|пропуск|не знаю|незнаю|хз|без понятия|ничего|никаких|нету|не помню|bilmayman|' +
    'bilmadim|bilmiman|oʻtkaz',
  no:
    'нет|неа|неверно|не так|не то|не верно|не правильно|неправильно|не надо|не нужно|не нужны|yoʻq|yuq|' +
    'kerak emas',
  yes:
    'да|ага|угу|верно|правильно|все верно|ок|окей|ok|ладно|отлично|сохрани|сохранить|сохраняй|готово|' +
    'подтверждаю|давай|все|это все|больше ничего|хватит|хорошо|норм|нормально|пойдет|подходит|точно|' +
    'конечно|ha|xa|saqla|saqlang|yaxshi|mayli|boʻladi|boʻldi|toʻgʻri|saqlash|tayyor',
} as const;

export type TagChatCommand = keyof typeof phraseLists;

export const tagChatIntentPhrases = (Object.keys(phraseLists) as TagChatCommand[]).map(
  (command) => [command, listItems(phraseLists[command], '|')] as const,
);

export const intentPhraseWords: ReadonlySet<string> = new Set(
  tagChatIntentPhrases.flatMap(([, list]) => list.flatMap((phrase) => phrase.split(' '))),
);

/** In a longer message such a word is part of a sentence. */
const mostWordsAroundYesOrNo = 3;
const onlySignsOfYes = /^(?:[+\s]|(?:👍|👌|✅)(?:\p{Emoji_Modifier}|\ufe0f)?)+$/u;
/** "Не всё верно" holds "всё верно". */
const refusal = / (?:не|emas) /;

/** A message that tells something of the product is no command, but may ask to copy the rest. */
export function detectTagChatIntents(
  text: string,
  hasContent: boolean,
  hasUnrecognisedWords: boolean,
): TagChatCommand[] {
  const trimmed = text.trim();
  if (!hasContent && onlySignsOfYes.test(trimmed)) return ['yes'];
  const message = plainWords(trimmed);
  const isShort = message.split(' ').length <= mostWordsAroundYesOrNo;
  const holds = (phrase: string) => ` ${message} `.includes(` ${phrase} `);
  const found = new Set<TagChatCommand>();
  for (const [command, list] of tagChatIntentPhrases) {
    if (hasContent && command !== 'copyPrevious') continue;
    const needsShortMessage = command === 'yes' || command === 'no';
    if (!list.some((phrase) => phrase === message || ((isShort || !needsShortMessage) && holds(phrase)))) {
      continue;
    }
    found.add(command === 'yes' && refusal.test(` ${message} `) ? 'no' : command);
  }
  if (found.has('no')) found.delete('yes');
  const isQuestion = trimmed.endsWith('?') && !hasContent && !hasUnrecognisedWords;
  return found.size === 0 && isQuestion ? ['help'] : [...found];
}

/** The words of a text in their comparison form, with single spaces between them. */
export function plainWords(text: string): string {
  return normalizeTagChatText(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}
