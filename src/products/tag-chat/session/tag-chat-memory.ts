// What the chat keeps on the device from one visit to the next, for each business its own.
import { z } from 'zod';
import { persistentStore, tagChatPrefix } from '../../../platform/key-value-store';
import { learnableTagGroups } from '../rules/answer-choices';
import { isSeason } from '../rules/answers';
import type { LearnedTagWord } from '../rules/words/lexicon';

export interface TagChatMemory {
  businessKey: string;
  learned: readonly LearnedTagWord[];
  /** Words that are no tags. */
  ignored: readonly string[];
  /** Products to come back to, the one postponed first in front. */
  postponedIds: readonly string[];
}

/** The newest ones stay. */
const tagChatDictionaryLimit = 300;
const tagChatPostponedLimit = 1_000;

const dictionaryKey = (businessKey: string) => `${tagChatPrefix}dictionary:${businessKey}`;
const postponedKey = (businessKey: string) => `${tagChatPrefix}postponed:${businessKey}`;

const learnedWordSchema = z
  .object({ group: z.enum(learnableTagGroups), value: z.string(), word: z.string() })
  .refine(({ group, value }) => group !== 'season' || isSeason(value));
const dictionarySchema = z
  .object({ learned: z.unknown().optional(), ignored: z.unknown().optional() })
  .catch({});

export function readTagChatMemory(businessId: string | null | undefined): TagChatMemory {
  const businessKey = businessId ?? 'local';
  const { learned, ignored } = dictionarySchema.parse(readJson(dictionaryKey(businessKey)));
  return {
    businessKey,
    learned: readableEntries(learned, learnedWordSchema).slice(-tagChatDictionaryLimit),
    ignored: readableEntries(ignored, z.string()).slice(-tagChatDictionaryLimit),
    postponedIds: readableEntries(readJson(postponedKey(businessKey)), z.string()).slice(
      -tagChatPostponedLimit,
    ),
  };
}

export function keepTagChatMemory({ businessKey, learned, ignored, postponedIds }: TagChatMemory): void {
  const dictionary = {
    learned: learned.slice(-tagChatDictionaryLimit),
    ignored: ignored.slice(-tagChatDictionaryLimit),
  };
  persistentStore.write(dictionaryKey(businessKey), JSON.stringify(dictionary));
  persistentStore.write(
    postponedKey(businessKey),
    JSON.stringify(postponedIds.slice(-tagChatPostponedLimit)),
  );
}

function readJson(key: string): unknown {
  try {
    return JSON.parse(persistentStore.read(key) ?? 'null');
  } catch {
    return null;
  }
}

function readableEntries<Entry>(list: unknown, schema: z.ZodType<Entry>): Entry[] {
  if (!Array.isArray(list)) return [];
  return list.flatMap((entry) => {
    const { data } = schema.safeParse(entry);
    return data === undefined ? [] : [data];
  });
}
