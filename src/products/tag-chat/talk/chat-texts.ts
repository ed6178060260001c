// What both sides of the talk say, in words.
import {
  attributeGroupLabelKeys,
  attributeValueLabel,
  attributeValuesLabel,
} from '../../../catalog/attributes/attribute-labels';
import type { ProductAttributesTextKey } from '../../../catalog/attributes/product-attributes-texts';
import type { Text } from '../../../ui/use-text';
import type { TagLearnChoice } from '../rules/answer-choices';
import type { TagAnswerGroup } from '../rules/answers';
import type {
  AnswerReason,
  BotMessage,
  ChatNote,
  GroupValues,
  HintReason,
  UserMessage,
} from '../rules/conversation';

export type ChatText = Text<ProductAttributesTextKey>;

/** Labels stand in the middle of sentences, and begin small; on a chip or in a bubble of their own they don't. */
export function capitalized(text: string): string {
  return text.replace(/\p{L}/u, (letter) => letter.toLocaleUpperCase('ru'));
}

export function questionText(text: ChatText, group: TagAnswerGroup): string {
  // The size group comes with the sizes, and is never asked for by itself.
  return text(`mobileProductAttributes.question.${group === 'sizeGroup' ? 'size' : group}`);
}

export function botMessageText(text: ChatText, message: BotMessage): string {
  switch (message.type) {
    case 'intro':
      return text('mobileProductAttributes.bot.intro', {
        items: message.known
          .map(({ group, values }) =>
            text('mobileProductAttributes.bot.introItem', {
              group: text(attributeGroupLabelKeys[group]),
              value: attributeValuesLabel(text, group, values),
            }),
          )
          .join('; ')
          // No line begins with a dash.
          .replaceAll(' —', '\u00a0—'),
      });
    case 'introEmpty':
    case 'tip':
      return text(`mobileProductAttributes.bot.${message.type}`);
    case 'question':
      return questionText(text, message.group);
    case 'fuzzy':
    case 'learnedSynonym':
      return text(`mobileProductAttributes.bot.${message.type}`, {
        word: message.word,
        value: attributeValueLabel(text, message.group, message.value),
      });
    case 'ambiguous':
      return text(`mobileProductAttributes.bot.ambiguous${message.id === 'warm' ? 'Warm' : 'Cut'}`, {
        word: message.word,
      });
    case 'unknownWord':
      return text('mobileProductAttributes.bot.unknownWord', { word: message.word });
    case 'learnValue':
      return text(
        `mobileProductAttributes.bot.${message.group === 'season' ? 'learnSeason' : 'learnValue'}`,
        {
          word: message.word,
        },
      );
    case 'learnedNew':
      return text('mobileProductAttributes.bot.learnedNew', {
        group: learnLabel(text, message.group),
        value: message.value,
      });
    case 'copied':
      return message.name === null
        ? text('mobileProductAttributes.bot.copiedPrevious')
        : text('mobileProductAttributes.bot.copied', { name: message.name });
  }
}

export function learnLabel(text: ChatText, choice: TagLearnChoice): string {
  return text(`mobileProductAttributes.learn.${choice}`);
}

export function userMessageText(text: ChatText, message: UserMessage): string {
  switch (message.type) {
    case 'text':
      return message.text;
    case 'choice':
      return attributeValuesLabel(text, message.group, message.values);
    case 'learnGroup':
      return learnLabel(text, message.group);
    case 'learnNew':
      return text('mobileProductAttributes.chip.learnNew', { word: message.word });
    case 'fuzzyYes':
      return text('mobileProductAttributes.chip.fuzzyYes', {
        value: attributeValueLabel(text, message.group, message.value),
      });
    case 'fuzzyNo':
    case 'both':
      return text(`mobileProductAttributes.chip.${message.type}`);
    default:
      return text(`mobileProductAttributes.user.${message.type}`);
  }
}

export function noteText(text: ChatText, note: ChatNote): string {
  switch (note.type) {
    case 'saveFailed':
      return text('mobileProductAttributes.error.save');
    case 'saved':
    case 'postponed':
    case 'reopened':
    case 'review':
    case 'copyMissing':
      return text(`mobileProductAttributes.note.${note.type}`, { name: note.name });
    case 'copyNothing':
      return note.name === null
        ? text('mobileProductAttributes.note.copyNothingPrevious')
        : text('mobileProductAttributes.note.copyNothing', { name: note.name });
    case 'removedValue':
    case 'restoredValue':
    case 'rejectedHint':
      return text(`mobileProductAttributes.note.${note.type}`, {
        value: attributeValueLabel(text, note.group, note.value),
      });
    case 'notUnderstoodWords':
      return text('mobileProductAttributes.note.notUnderstoodWords', { words: note.words.join(', ') });
    case 'ignoredWord':
      return text('mobileProductAttributes.note.ignoredWord', { word: note.word });
    default:
      return text(`mobileProductAttributes.note.${note.type}`);
  }
}

/** «Сезон: зима; Детали: на резинке» */
export function answerItemsText(text: ChatText, items: readonly GroupValues[]): string {
  return items
    .map(({ group, values }) =>
      text('mobileProductAttributes.bot.changesItem', {
        group: text(attributeGroupLabelKeys[group]),
        values: attributeValuesLabel(text, group, values),
      }),
    )
    .join('; ');
}

export function hintReasonText(text: ChatText, reason: HintReason): string {
  switch (reason.kind) {
    case 'material':
    case 'nameKeyword':
      return text(`mobileProductAttributes.hintReason.${reason.kind}`, { word: reason.word });
    case 'sameModel':
      return text('mobileProductAttributes.hintReason.sameModel', { name: reason.name });
    case 'catalogDefault':
      return text('mobileProductAttributes.hintReason.catalogDefault');
  }
}

/** Where a value comes from, as the owner reads it before he saves. */
export function answerReasonText(text: ChatText, reason: AnswerReason): string {
  switch (reason.kind) {
    case 'name':
    case 'keyword':
    case 'ambiguous':
      return text(`mobileProductAttributes.reason.${reason.kind}`, { word: reason.word });
    case 'category':
      return text('mobileProductAttributes.reason.category', { category: reason.category });
    case 'learned':
    case 'corrected':
      return text(`mobileProductAttributes.reason.${reason.kind}`, {
        word: reason.word,
        value: reason.value,
      });
    case 'copied':
      return reason.name === null
        ? text('mobileProductAttributes.reason.copiedPrevious')
        : text('mobileProductAttributes.reason.copied', { name: reason.name });
    case 'hint':
      return hintReasonText(text, reason.hint);
    default:
      return text(`mobileProductAttributes.reason.${reason.kind}`);
  }
}
