// The small talk in which the owner names another product than the one that the chat offers.
import { type FinderItem, searchFinderItems } from './finder-items';

export interface FinderState {
  log: readonly FinderMessage[];
  /** Offered after the last answer; null while a name is awaited. */
  matches: readonly FinderItem[] | null;
  /** What would come up next anyway. */
  suggestions: readonly FinderItem[];
}

export type FinderMessage =
  | { from: 'user'; type: 'start' }
  | { from: 'user'; type: 'text'; text: string }
  /** Of several matches none was right, or the only one was not. */
  | { from: 'user'; type: 'reject'; many: boolean }
  | { from: 'bot'; type: 'ask'; suggest: boolean }
  | { from: 'bot'; type: 'notFound'; query: string }
  | { from: 'bot'; type: 'one'; match: FinderItem }
  | { from: 'bot'; type: 'many'; count: number; shown: number };

const finderMatchLimit = 6;
const finderSuggestionLimit = 5;

const plainCommand = /^(?:другой товар|другую модель|другой|boshqa tovar|boshqasi)$/iu;
const searchCommand =
  /^(?:найди|найти|открой|открыть|поиск|покажи товар|qidir|top|och)(?:\s+(?<query>.+))?$/isu;

/** Null for a text that is meant for the talk about the product. */
export function parseFinderCommand(typed: string): { query: string | null } | null {
  const text = typed.trim();
  if (plainCommand.test(text)) return { query: null };
  const match = searchCommand.exec(text);
  return match && { query: match.groups?.query ?? null };
}

export function openFinder({
  items,
  upcoming,
  typed,
}: {
  items: readonly FinderItem[];
  upcoming: readonly FinderItem[];
  /** Left out when a button opens the finder. */
  typed?: { text: string; query: string | null } | undefined;
}): FinderState {
  const talk: FinderState = {
    log: [typed ? { from: 'user', type: 'text', text: typed.text } : { from: 'user', type: 'start' }],
    matches: null,
    suggestions: upcoming.slice(0, finderSuggestionLimit),
  };
  return typed?.query ? finderSearchStep(talk, items, typed.query) : askForName(talk);
}

export function continueFinder(talk: FinderState, items: readonly FinderItem[], text: string): FinderState {
  return finderSearchStep(withMessage(talk, { from: 'user', type: 'text', text }), items, text);
}

export function rejectFinderMatches(talk: FinderState): FinderState {
  const many = (talk.matches?.length ?? 0) > 1;
  return askForName(withMessage(talk, { from: 'user', type: 'reject', many }));
}

function askForName(talk: FinderState): FinderState {
  const suggest = talk.suggestions.length > 0;
  return { ...withMessage(talk, { from: 'bot', type: 'ask', suggest }), matches: null };
}

function finderSearchStep(talk: FinderState, items: readonly FinderItem[], query: string): FinderState {
  const found = searchFinderItems(items, query);
  const [match] = found;
  if (!match) return { ...withMessage(talk, { from: 'bot', type: 'notFound', query }), matches: null };
  const matches = found.slice(0, finderMatchLimit);
  const answer: FinderMessage =
    found.length === 1
      ? { from: 'bot', type: 'one', match }
      : { from: 'bot', type: 'many', count: found.length, shown: matches.length };
  return { ...withMessage(talk, answer), matches };
}

function withMessage(talk: FinderState, message: FinderMessage): FinderState {
  return { ...talk, log: [...talk.log, message] };
}
