import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { Navigate, useNavigate } from 'react-router';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import {
  buildTagChatLink,
  type ReturnLocation,
  tagChatRoutePath,
} from '../../../catalog/attributes/tag-chat-link';
import { isTextField } from '../../../ui/keep-in-view';
import { PageContainer, PageEnter } from '../../../ui/PageContainer';
import { useText } from '../../../ui/use-text';
import { ProductFinder } from '../finder/ProductFinder';
import { useProductFinder } from '../finder/use-product-finder';
import { QuestionPanel } from '../question/QuestionPanel';
import { buildQuestionView, type QuestionView } from '../question/question-view';
import type { TagChatConversation } from '../rules/conversation';
import { type TagChatSessionOptions, useTagChatSession } from '../session/use-tag-chat-session';
import { chatContext, upcomingProducts } from '../session/visit';
import { Transcript } from '../talk/Transcript';
import { ChatHeader } from './ChatHeader';
import { Composer } from './Composer';
import { DoneLines } from './DoneLines';
import { DoneView } from './DoneView';
import { ProductRow } from './ProductRow';

interface TagChatScreenProps extends TagChatSessionOptions {
  returnTo: ReturnLocation;
}

export function TagChatScreen({ returnTo, ...options }: TagChatScreenProps) {
  const text = useText(translateProductAttributesText);
  const navigate = useNavigate();
  const { visit, startedAt, source, dispatch, undoLastSave } = useTagChatSession(options);
  const finder = useProductFinder(visit, source);
  const { hasBegun, open, saved, memory } = visit;
  const conversation = open?.conversation ?? null;
  const view = useMemo(
    () => conversation && source && buildQuestionView(conversation, chatContext(visit, source)),
    [conversation, source, visit],
  );
  const openId = open?.entry.product.id;
  const data = source?.data;
  /** With its stock as it is by now. */
  const openEntry = useMemo(
    () => (openId && data?.entryOf(openId)) || open?.entry,
    [openId, data, open?.entry],
  );
  const isQueue = options.focusProductId === null;
  const questionKey = view && conversation && panelKey(view, conversation);
  const sayings = [conversation?.log.length, questionKey, finder.talk?.log.length].join('\n');
  const places = useEndInView(sayings);

  if (!isQueue && hasBegun && !open) {
    return <Navigate to={returnTo} state={returnTo.state} replace />;
  }

  function pick(productId: string) {
    finder.close();
    if (productId === openId) return;
    const chat = { pathname: tagChatRoutePath, search: '', state: null };
    const { to, state } = buildTagChatLink(productId, chat);
    navigate(to, { state });
  }

  const openFinderCard = finder.talk && (
    <ProductFinder
      talk={finder.talk}
      startLabel={text(`mobileProductAttributes.finder.${open ? 'start' : 'startDone'}`)}
      postponedIds={memory.postponedIds}
      onPick={pick}
      onReject={finder.reject}
      onCancel={finder.close}
    />
  );
  const composer = (
    <Composer
      isSearching={finder.talk !== null}
      isBlocked={finder.talk === null && (!conversation || conversation.saving || visit.isReopening)}
      onSend={(typed) => {
        if (!finder.take(typed)) dispatch({ type: 'send', text: typed });
      }}
    />
  );
  return (
    <PageEnter className="flex flex-col">
      <PageContainer className="flex-1">
        <ChatHeader
          returnTo={returnTo}
          isQueue={isQueue}
          progress={
            isQueue && hasBegun && source
              ? {
                  done: saved.length,
                  total: saved.length + (open ? 1 : 0) + upcomingProducts(visit, source).length,
                }
              : null
          }
        />
        <DoneLines saved={saved} />
        {openEntry && <ProductRow ref={places.product} entry={openEntry} />}
        {!hasBegun && (
          <p role="status" className="animate-fade-in-late px-4 py-6 text-center text-ink-muted">
            {text('mobileProductAttributes.loading')}
          </p>
        )}
        {conversation && view && (
          <div className="flex flex-1 flex-col justify-end px-4 pt-3 pb-2">
            <Transcript
              unknownWordsRef={places.unknownWords}
              conversation={conversation}
              onAction={dispatch}
            />
            {openFinderCard ?? (
              <QuestionPanel
                key={questionKey}
                // What ends the job stands at the end of the summary.
                ref={view.type === 'summary' ? undefined : places.question}
                view={view}
                customDraft={conversation.customDraft}
                onAction={dispatch}
                onOtherProduct={finder.start}
              />
            )}
          </div>
        )}
        {hasBegun && !open && (
          <DoneView
            savedCount={saved.length}
            elapsedMs={(visit.finishedAt ?? startedAt) - startedAt}
            onUndo={visit.canReopenLastSave ? undoLastSave : undefined}
            isUndoing={visit.isReopening}
            onFindProduct={finder.talk ? undefined : finder.start}
          >
            {openFinderCard}
          </DoneView>
        )}
        {(open || finder.talk) && composer}
        <div ref={places.end} />
      </PageContainer>
    </PageEnter>
  );
}

/** The same question keeps its panel while he ticks and types. */
function panelKey(view: QuestionView, { productId, expanded }: TagChatConversation): string {
  const about = view.type === 'ambiguous' ? view.ambiguity : view;
  const { group, word, editing } = { group: '', word: '', editing: false, ...about };
  return [productId, view.type, group, word, editing, expanded].join(' ');
}

/**
 * At once and without a glide: the next answer is tapped where the last one was. A question that is higher than the
 * screen begins under its product, and nobody saves before he has seen which of his words are missing.
 */
function useEndInView(sayings: string) {
  const end = useRef<HTMLDivElement>(null);
  const product = useRef<HTMLDivElement>(null);
  const unknownWords = useRef<HTMLLIElement>(null);
  const question = useRef<HTMLDivElement>(null);
  const showEnd = useEffectEvent(() => {
    end.current?.scrollIntoView({ block: 'end', behavior: 'instant' });
    const first = unknownWords.current ?? question.current;
    if (!product.current || !first) return;
    const hidden = product.current.getBoundingClientRect().bottom - first.getBoundingClientRect().top;
    if (hidden > 0) window.scrollBy({ top: -hidden - 8, behavior: 'instant' });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever is said brings the end back into view
  useLayoutEffect(() => showEnd(), [sayings]);
  useEffect(() => {
    // The keyboard must not hide the question that is being answered.
    const onResize = () => {
      if (isTextField(document.activeElement)) showEnd();
    };
    window.addEventListener('resize', onResize);
    return () => window.removeEventListener('resize', onResize);
  }, []);
  return { end, product, unknownWords, question };
}
