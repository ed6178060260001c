import { customValueMaxLength, type TagLearnChoice } from './answer-choices';
import type { TagChatConversation } from './conversation';
import { normalizeTagChatText, wordsOf } from './words/chat-text';
import { isSameTeaching, type LearnedTagWord } from './words/lexicon';

export function learnWord(conversation: TagChatConversation, taught: LearnedTagWord): void {
  const isKnown = conversation.learned.some((known) => isSameTeaching(known, taught));
  if (!isKnown) conversation.learned = [...conversation.learned, taught];
}

/** Stored like the values of the chat's own, whatever capitals the keyboard has put. A longer tag can't be saved. */
export function newTagValue(text: string): string {
  return text.toLocaleLowerCase('ru').slice(0, customValueMaxLength);
}

export function isIgnoredWord({ ignored }: Pick<TagChatConversation, 'ignored'>, word: string): boolean {
  return ignored.map(normalizeTagChatText).includes(normalizeTagChatText(word));
}

/** How the owner says what a word is, tried from the top; single words by their beginnings. */
const learnGroupPhrases: readonly (readonly [TagLearnChoice, readonly string[]])[] = [
  ['ignore', ['не тег', 'не нужно', 'название', 'мусор', 'teg emas']],
  ['season', ['сезон', 'mavsum']],
  ['cut', ['фасон', 'крой', 'fason']],
  ['fabric', ['ткан', 'материал', 'mato']],
  ['details', ['детал', 'detal']],
  ['style', ['стил', 'uslub']],
];

export function readLearnChoice(reply: string): TagLearnChoice | null {
  const text = normalizeTagChatText(reply);
  const words = wordsOf(text);
  const isSaid = (phrase: string) =>
    phrase.includes(' ') ? text.includes(phrase) : words.some((word) => word.startsWith(phrase));
  return learnGroupPhrases.find(([, phrases]) => phrases.some(isSaid))?.[0] ?? null;
}
