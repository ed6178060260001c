import type { ReactNode } from 'react';
import { Bubble } from '../talk/Bubble';

/** The open question is the loudest thing on the screen. */
export function QuestionBubble({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <Bubble>
      <p className="text-title">{title}</p>
      {children && <div className="text-ink-muted">{children}</div>}
    </Bubble>
  );
}

export function ChipRow({ children }: { children: ReactNode }) {
  return <div className="mt-3 flex flex-wrap gap-2">{children}</div>;
}
