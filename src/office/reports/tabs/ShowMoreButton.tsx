import type { ReactNode } from 'react';
import { Button } from '../../../ui/Button';

export interface ShowMoreButtonProps {
  isExpanded: boolean;
  /** The list that it makes longer. */
  controls: string;
  onToggle: () => void;
  children: ReactNode;
}

export function ShowMoreButton({ isExpanded, controls, onToggle, children }: ShowMoreButtonProps) {
  return (
    <div className="border-t border-line px-4 py-2">
      <Button
        look="secondary"
        compact
        aria-expanded={isExpanded}
        aria-controls={controls}
        className="w-full"
        onClick={onToggle}
      >
        {children}
      </Button>
    </div>
  );
}
