// A part of a band that folds away: its name, in a word what is inside, and the word that opens it.
import { type ReactNode, useId, useState } from 'react';
import type { UiLocale } from '../domain/text/translate';
import { useLocale } from './LocaleProvider';

const words: Record<UiLocale, { show: string; hide: string }> = {
  ru: { show: 'Показать ↓', hide: 'Скрыть ↑' },
  'uz-Latn': { show: 'Koʻrsatish ↓', hide: 'Yashirish ↑' },
};

export interface FoldProps {
  title: ReactNode;
  summary?: ReactNode;
  defaultOpen?: boolean;
  children: ReactNode;
}

export function Fold({ title, summary, defaultOpen = false, children }: FoldProps) {
  const { locale } = useLocale();
  const [isOpen, setOpen] = useState(defaultOpen);
  const bodyId = useId();
  return (
    <div className="border-t border-line">
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={bodyId}
        onClick={() => setOpen(!isOpen)}
        className="focus-inside flex min-h-11 w-full flex-wrap items-center gap-x-3 px-4 py-1 text-left transition-colors active:bg-sunken"
      >
        <span className="flex min-w-0 flex-[1_1_8rem] flex-wrap items-baseline gap-x-2">
          <span className="font-medium">{title}</span>
          {summary && <span className="text-small text-ink-muted">{summary}</span>}
        </span>
        <span aria-hidden="true" className="ml-auto text-small font-medium text-action-ink">
          {isOpen ? words[locale].hide : words[locale].show}
        </span>
      </button>
      {isOpen && (
        <div id={bodyId} className="animate-item-in">
          {children}
        </div>
      )}
    </div>
  );
}
