// Tabs inside a screen: a strip for the states of a place, icons for the places themselves, a grid for figures.
import type { KeyboardEvent, ReactNode } from 'react';
import { Badge } from './Badge';
import { ScrollRow } from './ScrollRow';
import { classNames } from './styles';

export interface Tab<Value extends string> {
  value: Value;
  label: string;
  /** A strip shows no 0. */
  count?: number | string;
  /** In place of the label and the count, for whoever can't see them. */
  spokenLabel?: string;
  /** For the look "sections", an icon of 24 px, `size-6`. */
  icon?: ReactNode;
}

export interface TabStripProps<Value extends string> {
  /** Names the tabs for whoever can't see them, and their ids: `ID-tab-VALUE`. Their panel is a `TabPanel` with it. */
  id?: string;
  label: string;
  tabs: readonly Tab<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  look?: 'strip' | 'sections' | 'grid';
  className?: string;
}

export function TabStrip<Value extends string>({
  id,
  label,
  tabs,
  value,
  onChange,
  look = 'strip',
  className,
}: TabStripProps<Value>) {
  function walk(event: KeyboardEvent<HTMLDivElement>) {
    const next = indexAfterKey(
      event.key,
      tabs.findIndex((tab) => tab.value === value),
      tabs.length,
      look === 'grid',
    );
    const tab = next === null ? undefined : tabs[next];
    if (next === null || tab === undefined) return;
    event.preventDefault();
    onChange(tab.value);
    event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus({ preventScroll: true });
  }

  const list = {
    role: 'tablist',
    'aria-label': label,
    onKeyDown: walk,
    children: tabs.map((tab) => {
      const isChosen = tab.value === value;
      return (
        <button
          key={tab.value}
          id={id && tabId(id, tab.value)}
          type="button"
          role="tab"
          aria-label={tab.spokenLabel ?? (hasCount(tab, look) ? `${tab.label}: ${tab.count}` : undefined)}
          aria-selected={isChosen}
          aria-controls={id && isChosen ? panelId(id, tab.value) : undefined}
          tabIndex={isChosen ? 0 : -1}
          onClick={() => onChange(tab.value)}
          className={tabStyles[look](isChosen)}
        >
          <TabContent tab={tab} look={look} isChosen={isChosen} />
        </button>
      );
    }),
  };
  if (look === 'grid') return <div {...list} className={classNames('grid grid-cols-3 gap-2', className)} />;
  return (
    <ScrollRow
      {...list}
      chosen={`${value} ${tabs.length}`}
      className={classNames(look === 'sections' ? 'px-2' : 'px-1.5', className)}
    />
  );
}

type Look = NonNullable<TabStripProps<string>['look']>;

interface TabContentProps {
  tab: Tab<string>;
  look: Look;
  isChosen: boolean;
}

function TabContent({ tab, look, isChosen }: TabContentProps) {
  const badgeTone = isChosen ? 'action' : 'neutral';
  if (look === 'grid') {
    return (
      <>
        <span className="max-w-full text-[min(0.75rem,4vw)] leading-[1.3333]">{tab.label}</span>
        <span className="text-heading">{tab.count}</span>
      </>
    );
  }
  const badge = hasCount(tab, look) && (
    <Badge small tone={badgeTone} className={look === 'sections' ? 'absolute -top-1 left-[1.625rem]' : ''}>
      {tab.count}
    </Badge>
  );
  if (look === 'strip') {
    return (
      <>
        {tab.label}
        {badge}
      </>
    );
  }
  return (
    <>
      <span className="relative flex">
        {tab.icon}
        {badge}
      </span>
      <span className="text-micro">{tab.label}</span>
    </>
  );
}

const hasCount = ({ count }: Tab<string>, look: Look) =>
  count !== undefined && (look === 'grid' || count !== 0);

const tabStyles: Record<Look, (isChosen: boolean) => string> = {
  strip: (isChosen) =>
    classNames(
      'focus-inside relative inline-flex min-h-12 shrink-0 items-center gap-1.5 px-2.5 font-medium whitespace-nowrap transition-colors',
      'after:absolute after:inset-x-2.5 after:bottom-0 after:h-[3px] after:rounded-t-full after:transition-colors',
      isChosen ? 'text-action-ink after:bg-action' : 'text-ink-muted',
    ),
  sections: (isChosen) =>
    classNames(
      'focus-inside relative flex min-h-15 flex-[1_0_auto] flex-col items-center justify-center gap-1 px-1.5 whitespace-nowrap transition-colors',
      'after:absolute after:bottom-0 after:left-1/2 after:h-[3px] after:w-[48px] after:-translate-x-1/2 after:rounded-t-bar after:transition-colors',
      isChosen ? 'font-semibold text-action-ink after:bg-action' : 'font-medium text-ink-muted',
    ),
  grid: (isChosen) =>
    classNames(
      'flex min-h-14 flex-col items-center justify-center rounded-full px-2 py-1 text-center transition-[scale,color,background-color] active:scale-[0.97]',
      isChosen ? 'bg-inverse text-on-inverse' : 'bg-sunken text-ink',
    ),
};

/** In a grid the keys up and down go to the neighbours as well; beside a line of tabs they scroll the page. */
function indexAfterKey(key: string, index: number, count: number, isGrid: boolean): number | null {
  if (key === 'Home') return 0;
  if (key === 'End') return count - 1;
  if (key === 'ArrowRight' || (isGrid && key === 'ArrowDown')) return (index + 1) % count;
  if (key === 'ArrowLeft' || (isGrid && key === 'ArrowUp')) return (index - 1 + count) % count;
  return null;
}

const tabId = (id: string, value: string) => `${id}-tab-${value}`;
const panelId = (id: string, value: string) => `${id}-panel-${value}`;

export interface TabPanelProps {
  /** The id of the `TabStrip`. */
  id: string;
  /** Its chosen tab. */
  value: string;
  className?: string;
  children: ReactNode;
}

export function TabPanel({ id, value, className, children }: TabPanelProps) {
  return (
    <div role="tabpanel" id={panelId(id, value)} aria-labelledby={tabId(id, value)} className={className}>
      {children}
    </div>
  );
}
