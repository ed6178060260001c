// The live part of the talk: one question at a time, or the whole product before it is saved.
import { type MouseEvent, type Ref, useLayoutEffect, useRef } from 'react';
import type { TagChatAction } from '../rules/actions';
import { GroupQuestion } from './GroupQuestion';
import type { QuestionView } from './question-view';
import { SideQuestion } from './SideQuestion';
import { TagSummary } from './TagSummary';

export interface QuestionPanelProps {
  ref?: Ref<HTMLDivElement> | undefined;
  view: QuestionView;
  customDraft: string;
  onAction: (action: TagChatAction) => void;
  onOtherProduct: () => void;
}

/** Mounted anew for every question. */
export function QuestionPanel({ ref, view, customDraft, onAction, onOtherProduct }: QuestionPanelProps) {
  const ignoreEarlyTap = useEarlyTapGuard();
  return (
    <div ref={ref} aria-live="polite" className="mt-6" onClickCapture={ignoreEarlyTap}>
      {view.type === 'question' ? (
        <GroupQuestion
          view={view}
          customDraft={customDraft}
          onAction={onAction}
          onOtherProduct={onOtherProduct}
        />
      ) : view.type === 'summary' ? (
        <TagSummary view={view} onAction={onAction} onOtherProduct={onOtherProduct} />
      ) : (
        <SideQuestion view={view} onAction={onAction} />
      )}
    </div>
  );
}

const surpriseMs = 300;

/**
 * The answers stand where those of the last question stood, often with the same words: the second half of a double tap
 * is not meant for them.
 */
function useEarlyTapGuard() {
  const appearedAt = useRef(0);
  useLayoutEffect(() => {
    appearedAt.current = performance.now();
  }, []);
  return (event: MouseEvent) => {
    // Keys press no button by accident.
    const isTap = event.detail > 0;
    if (isTap && event.timeStamp < appearedAt.current + surpriseMs) {
      event.preventDefault();
      event.stopPropagation();
    }
  };
}
