// Explains the words of a screen, one after another.
import { BottomSheet } from './BottomSheet';

export interface DefinitionsSheetProps {
  title: string;
  definitions: readonly { term: string; meaning: string }[];
  onClose: () => void;
}

export function DefinitionsSheet({ title, definitions, onClose }: DefinitionsSheetProps) {
  return (
    <BottomSheet compact title={title} onClose={onClose}>
      <dl className="flex flex-col gap-3">
        {definitions.map(({ term, meaning }) => (
          <div key={term}>
            <dt className="font-semibold">{term}</dt>
            <dd className="text-ink-muted">{meaning}</dd>
          </div>
        ))}
      </dl>
    </BottomSheet>
  );
}
