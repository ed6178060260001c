import { useState } from 'react';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { ArrowUpIcon } from '../../../ui/icons';
import { classNames, fieldInputStyle } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';

const maxLength = 200;

interface ComposerProps {
  /** What is typed is the name of a product. */
  isSearching: boolean;
  isBlocked: boolean;
  onSend: (text: string) => void;
}

export function Composer({ isSearching, isBlocked, onSend }: ComposerProps) {
  const text = useText(translateProductAttributesText);
  const [draft, setDraft] = useState('');
  const typed = draft.trim();
  const canSend = typed !== '' && !isBlocked;
  return (
    <form
      className="sticky bottom-0 z-20 -mb-(--nav-height) flex items-center gap-2 bg-surface px-4 pt-2 pb-[calc(8px+var(--nav-height))] shadow-bar"
      onSubmit={(event) => {
        event.preventDefault();
        if (!canSend) return;
        onSend(typed);
        setDraft('');
      }}
    >
      <input
        aria-label={text('mobileProductAttributes.composer.label')}
        placeholder={text(
          isSearching
            ? 'mobileProductAttributes.finder.placeholder'
            : 'mobileProductAttributes.composer.placeholder',
        )}
        value={draft}
        onChange={(event) => setDraft(event.target.value)}
        maxLength={maxLength}
        autoComplete="off"
        enterKeyHint="send"
        // It is in view wherever the page stands: the phone must not scroll to it, away from the question.
        className={classNames(fieldInputStyle, 'flex-1 -scroll-mb-24 text-ellipsis')}
      />
      <button
        type="submit"
        disabled={!canSend}
        aria-label={text('mobileProductAttributes.composer.send')}
        className="inline-flex size-12 shrink-0 items-center justify-center rounded-full bg-action text-on-action transition-[scale,background-color] active:not-disabled:scale-[0.97] disabled:bg-disabled disabled:text-on-disabled"
      >
        <ArrowUpIcon className="size-5" />
      </button>
    </form>
  );
}
