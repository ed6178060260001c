import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import type { TaggingQueueEntry } from '../../../catalog/attributes/tagging-queue';
import { type ProductTagsForm, saveProductTags, undoTagChange } from '../../../catalog/editing/product-tags';
import { useToast } from '../../../ui/toasts';
import { useLatest } from '../../../ui/use-latest';
import { useText } from '../../../ui/use-text';
import type { TagChatAction } from '../rules/actions';
import type { TagChatConversation } from '../rules/conversation';
import { reduceTagChat } from '../rules/reduce-tag-chat';
import { keepTagChatMemory, readTagChatMemory } from './tag-chat-memory';
import { useHiddenTagOptions, useTagChatData } from './use-tag-chat-data';
import { useUnsavedNotice } from './use-unsaved-notice';
import {
  beginVisit,
  type ChatSource,
  chatContext,
  type KeptAnswers,
  type TagChatSessionState,
} from './visit';
import {
  goOn,
  withConversation,
  withFailedSave,
  withPostponed,
  withReopened,
  withSaved,
} from './visit-steps';

export interface TagChatSessionOptions {
  /** Null for all products that wait for their tags. */
  focusProductId: string | null;
  businessId: string | null | undefined;
  /** Outlives this session, until the chat is left. */
  keptAnswers: RefObject<KeptAnswers>;
  isChatOpen: RefObject<boolean>;
}

export interface TagChatSession {
  visit: TagChatSessionState;
  startedAt: number;
  /** Null while the catalogue is being read. */
  source: ChatSource | null;
  dispatch: (action: TagChatAction) => void;
  undoLastSave: () => void;
}

export function useTagChatSession({
  focusProductId,
  businessId,
  keptAnswers,
  isChatOpen,
}: TagChatSessionOptions): TagChatSession {
  const text = useText(translateProductAttributesText);
  const toast = useToast();
  const data = useTagChatData(focusProductId);
  const hiddenOptions = useHiddenTagOptions();
  const source = useMemo(
    () => data && { data, hiddenOptions, focusProductId },
    [data, hiddenOptions, focusProductId],
  );
  const latestSource = useLatest(source);
  const [startedAt] = useState(Date.now);
  const [visit, setVisit] = useState(() => beginVisit(readTagChatMemory(businessId), keptAnswers.current));
  // Of two quick taps the second one can come before the next drawing, and must see what the first one did.
  const latest = useRef(visit);
  useUnsavedNotice({ latestVisit: latest, latestSource, isChatOpen });
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  /** The next product opens in the same step that closes the last one. */
  function change(step: (now: TagChatSessionState, from: ChatSource) => TagChatSessionState) {
    const from = latestSource.current;
    if (!from) return;
    const before = latest.current;
    const next = goOn(step(before, from), from, Date.now());
    if (next === before) return;
    latest.current = next;
    keptAnswers.current = next.kept;
    if (next.memory !== before.memory) keepTagChatMemory(next.memory);
    setVisit(next);
  }
  const followCatalog = useEffectEvent(() => change((now) => now));
  useLayoutEffect(() => {
    if (data) followCatalog();
  }, [data]);

  function dispatch(action: TagChatAction) {
    const from = latestSource.current;
    const { open, isReopening } = latest.current;
    if (!from || !open || isReopening) return;
    const context = chatContext(latest.current, from);
    const { conversation, effect } = reduceTagChat(open.conversation, action, context);
    if (conversation === open.conversation && !effect) return;
    change((now) => {
      const next = withConversation(now, conversation);
      return effect?.type === 'postpone' ? withPostponed(next) : next;
    });
    if (effect?.type === 'save') void save(open.entry, conversation, effect.input);
    if (effect?.type === 'reopenLastSave') void undoLastSave();
  }

  async function save(
    entry: TaggingQueueEntry,
    { opened, answers, reasons }: TagChatConversation,
    input: ProductTagsForm,
  ) {
    try {
      const saved = await saveProductTags(entry.product.id, input);
      const savedAt = performance.now();
      change((now) => withSaved(now, { entry, opened, answers, reasons, change: saved, savedAt }));
    } catch {
      tellFailure(entry);
    }
  }

  async function undoLastSave() {
    const { saved, canReopenLastSave, isReopening } = latest.current;
    const last = saved.at(-1);
    if (!last || !canReopenLastSave || isReopening) return;
    change((now) => ({ ...now, isReopening: true }));
    try {
      await undoTagChange(last.entry.product.id, last.change);
      change((now, from) => withReopened(now, last, from));
    } catch {
      tellFailure(last.entry);
    }
  }

  function tellFailure({ product }: TaggingQueueEntry) {
    // With nothing left to tag, or once he has gone on to another screen, there is no talk to tell it in.
    if (!isShown.current || !latest.current.open) {
      toast.error(text('mobileProductAttributes.error.save'), { description: product.modelName });
    }
    change(withFailedSave);
  }

  return { visit, startedAt, source, dispatch, undoLastSave };
}
