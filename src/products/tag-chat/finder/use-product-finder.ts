import { useMemo, useState } from 'react';
import { byId } from '../../../domain/collections';
import { lazily } from '../../../domain/format/lazily';
import { type ChatSource, type TagChatSessionState, upcomingProducts } from '../session/visit';
import { finderItems } from './finder-items';
import {
  continueFinder,
  type FinderState,
  openFinder,
  parseFinderCommand,
  rejectFinderMatches,
} from './finder-talk';

export function useProductFinder(visit: TagChatSessionState, source: ChatSource | null) {
  const [talk, setTalk] = useState<FinderState | null>(null);
  const data = source?.data;
  const allItems = useMemo(() => data && lazily(() => finderItems(data)), [data]);

  function start(typed?: { text: string; query: string | null }) {
    if (!source || !allItems) return;
    const items = allItems();
    const itemsById = byId(items);
    const upcoming = upcomingProducts(visit, source).flatMap(
      ({ product }) => itemsById.get(product.id) ?? [],
    );
    setTalk(openFinder({ items, upcoming, typed }));
  }

  /** Whether the text was meant for the finder. */
  function take(text: string): boolean {
    if (talk) {
      setTalk(continueFinder(talk, allItems?.() ?? [], text));
      return true;
    }
    const command = parseFinderCommand(text);
    if (command) start({ text, query: command.query });
    return command !== null;
  }

  return {
    talk,
    start: () => start(),
    take,
    reject: () => setTalk(talk && rejectFinderMatches(talk)),
    close: () => setTalk(null),
  };
}
