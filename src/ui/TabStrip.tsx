// Tabs inside a screen: a strip with a thread under the chosen one, or a grid of round cells with counts.
import type { KeyboardEvent, ReactNode } from 'react';
import { Badge } from './Badge';
import { classNames } from './styles';

export interface Tab<Value extends string> {
  value: Value;
  label: ReactNode;
  count?: ReactNode;
}

export interface TabStripProps<Value extends string> {
  label: string;
  tabs: readonly Tab<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  look?: 'strip' | 'grid';
  /** The id of the element that shows the chosen tab's content. */
  panelId?: string;
  className?: string;
}

export function TabStrip<Value extends string>({
  label,
  tabs,
  value,
  onChange,
  look = 'strip',
  panelId,
  className,
}: TabStripProps<Value>) {
  const isGrid = look === 'grid';

  function walk(event: KeyboardEvent<HTMLDivElement>) {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (step === undefined) return;
    event.preventDefault();
    const index = tabs.findIndex((tab) => tab.value === value);
    const next = (index + step + tabs.length) % tabs.length;
    const tab = tabs[next];
    if (tab === undefined) return;
    onChange(tab.value);
    event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus();
  }

  return (
    <div
      role="tablist"
      aria-label={label}
      onKeyDown={walk}
      className={classNames(
        isGrid ? 'grid grid-cols-3 gap-2' : 'flex overflow-x-auto px-1.5 [scrollbar-width:none]',
        className,
      )}
    >
      {tabs.map((tab) => {
        const isChosen = tab.value === value;
        return (
          <button
            key={tab.value}
            type="button"
            role="tab"
            aria-selected={isChosen}
            aria-controls={isChosen ? panelId : undefined}
            tabIndex={isChosen ? 0 : -1}
            onClick={() => onChange(tab.value)}
            className={isGrid ? gridTabStyle(isChosen) : stripTabStyle(isChosen)}
          >
            <span className={isGrid ? 'max-w-full text-[min(0.75rem,4vw)] leading-[1.3333]' : undefined}>
              {tab.label}
            </span>
            {tab.count !== undefined &&
              (isGrid ? (
                <span className="text-heading">{tab.count}</span>
              ) : (
                <Badge small tone={isChosen ? 'action' : 'neutral'}>
                  {tab.count}
                </Badge>
              ))}
          </button>
        );
      })}
    </div>
  );
}

function stripTabStyle(isChosen: boolean): string {
  return classNames(
    'focus-inside relative inline-flex min-h-12 shrink-0 items-center gap-1.5 px-2.5 font-medium whitespace-nowrap transition-colors',
    'after:absolute after:inset-x-2.5 after:bottom-0 after:h-[3px] after:rounded-t-full after:transition-colors',
    isChosen ? 'text-action-ink after:bg-action' : 'text-ink-muted',
  );
}

function gridTabStyle(isChosen: boolean): string {
  return classNames(
    'flex min-h-14 flex-col items-center justify-center rounded-full px-2 py-1 text-center transition-[scale,color,background-color] active:scale-[0.97]',
    isChosen ? 'bg-inverse text-on-inverse' : 'bg-sunken text-ink',
  );
}
