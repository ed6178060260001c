// The open drafts side by side: one customer thinks it over while the next one is served.

import { useEffect, useRef } from 'react';
import { formatNumber } from '../../domain/format/numbers';
import { Badge } from '../../ui/Badge';
import { focusWithoutScroll } from '../../ui/focus';
import { CloseIcon, PlusIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { scrollIntoRow } from '../../ui/ScrollRow';
import { chipStyle, classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { type SalesText, translateSalesText } from '../texts/sales-texts';
import type { DraftTab } from '../view-model/view-model-types';

export type DraftTabFocus = { kind: 'draft'; draftId: string } | { kind: 'create' };

export type DraftTabItem = Pick<DraftTab, 'id' | 'title' | 'customerName' | 'itemCount'> & {
  subtitle?: string;
};

export interface DraftTabsProps {
  drafts: readonly DraftTabItem[];
  activeDraftId: string | null;
  isCreationHeld: boolean;
  interactionDisabled: boolean;
  focusTarget: DraftTabFocus | null;
  onDraftFocusComplete: () => void;
  onSelectDraft: (draftId: string) => void;
  onRemoveDraft: (draftId: string) => void;
  onCreateDraft: () => void;
}

export function DraftTabs({
  drafts,
  activeDraftId,
  isCreationHeld,
  interactionDisabled,
  focusTarget,
  onDraftFocusComplete,
  onSelectDraft,
  onRemoveDraft,
  onCreateDraft,
}: DraftTabsProps) {
  const { locale } = useLocale();
  const t = useText(translateSalesText);
  const stripRef = useRef<HTMLDivElement>(null);
  const createRef = useRef<HTMLButtonElement>(null);
  const tabsRef = useRef(new Map<string, HTMLButtonElement>());
  const scrolledToRef = useRef<string | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the tab of a new draft comes with the list
  useEffect(() => {
    const strip = stripRef.current;
    const tab = tabsRef.current.get(activeDraftId ?? '')?.parentElement;
    // Once for each place: after that the strip is the seller's. A tab that grows by a name has a new one.
    const place = `${activeDraftId} ${tab?.offsetWidth}`;
    if (!strip || !tab || scrolledToRef.current === place) return;
    scrolledToRef.current = place;
    scrollIntoRow(strip, tab);
  }, [activeDraftId, drafts]);

  useEffect(() => {
    if (focusTarget === null || interactionDisabled) return;
    const tabs = tabsRef.current;
    const target = focusTarget.kind === 'create' ? createRef.current : tabs.get(focusTarget.draftId);
    const focused = document.activeElement;
    const isFocusFree =
      focused === document.body ||
      focused === createRef.current ||
      [...tabs.values()].some((tab) => tab === focused);
    if (!target || !isFocusFree) return;
    focusWithoutScroll(target);
    onDraftFocusComplete();
  });

  return (
    <nav aria-label={t('sales.new.drafts.navigation')} className="flex gap-2 pt-1 pr-4 pb-3">
      {/* The way to a new draft stays in reach however many tabs scroll beside it. */}
      <div ref={stripRef} className="scrolls-sideways -my-1 flex min-w-0 gap-2 py-1 pr-px pl-4">
        {drafts.map((draft, position) => {
          const isActive = draft.id === activeDraftId;
          return (
            <div
              key={draft.id}
              className={classNames(
                chipStyle({ chosen: isActive, onPage: true }),
                'shrink-0 has-[button:active]:scale-[0.97]',
              )}
            >
              <button
                ref={(tab) => {
                  if (tab === null) tabsRef.current.delete(draft.id);
                  else tabsRef.current.set(draft.id, tab);
                }}
                type="button"
                aria-label={[draft.title, draft.subtitle].filter(Boolean).join(' ')}
                aria-current={isActive ? 'page' : undefined}
                aria-busy={interactionDisabled || undefined}
                onClick={() => !interactionDisabled && onSelectDraft(draft.id)}
                className={classNames(
                  '-my-[1.5px] inline-flex min-h-[44px] items-center gap-2 rounded-full pl-2.5',
                  drafts.length === 1 && 'pr-2.5',
                )}
              >
                {draft.itemCount > 0 && (
                  <Badge small className={isActive ? 'bg-surface! text-action-ink!' : undefined}>
                    {formatNumber(draft.itemCount, locale)}
                  </Badge>
                )}
                <span className="max-w-[11rem] truncate">{tabLabel(draft, position, t)}</span>
              </button>
              {drafts.length > 1 && (
                <button
                  type="button"
                  aria-label={t('sales.new.drafts.action.remove', { draft: draft.title })}
                  aria-busy={interactionDisabled || undefined}
                  onClick={() => !interactionDisabled && onRemoveDraft(draft.id)}
                  className="-my-[1.5px] -mr-[1.5px] inline-flex min-h-[44px] min-w-[44px] items-center justify-center rounded-full"
                >
                  <CloseIcon className="size-4.5" />
                </button>
              )}
            </div>
          );
        })}
      </div>
      <button
        ref={createRef}
        type="button"
        aria-label={t('sales.new.drafts.action.create')}
        aria-busy={isCreationHeld || undefined}
        onClick={onCreateDraft}
        className={classNames(
          chipStyle({ onPage: true }),
          'ml-auto size-11 min-h-[44px] min-w-[44px] shrink-0 active:scale-[0.97]',
        )}
      >
        <PlusIcon className="size-5" />
      </button>
    </nav>
  );
}

function tabLabel({ customerName, title }: DraftTabItem, position: number, t: SalesText): string {
  const label = (customerName ?? title).trim();
  if (label !== '') return label;
  return position === 0
    ? t('sales.new.drafts.defaultTitle')
    : t('sales.new.drafts.defaultTitleNumbered', { number: position + 1 });
}
