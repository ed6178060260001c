/*
 * Shows a release's title and its first notes, with a button that unfolds the rest. The notes pass
 * through the splitting rules twice: once to part shown from folded, then line by line to set off
 * a title. Whether the rest is open is kept here and is lost when the component is unmounted.
 */
import { useState } from 'react';
import { ChevronDownIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, textButtonStyle } from '../../ui/styles';
import {
  formatMoreHighlightsLabel,
  type ReleaseText,
  splitReleaseNoteLine,
  splitReleaseNotes,
} from '../release-notes';
import { translateUpdateText } from '../update-texts';

interface ReleaseNotesProps extends ReleaseText {
  /** Puts the titles of the first notes on lines of their own. */
  roomy?: boolean;
}

/** Releases are described in Russian only; readers of another language are told so. */
export function ReleaseNotes({ releaseTitle, releaseNotes, roomy = false }: ReleaseNotesProps) {
  const { locale } = useLocale();
  // Both hooks stand before the early return, since React needs the same hooks in the same order
  // when the language changes.
  const [isExpanded, setExpanded] = useState(false);
  if (locale !== 'ru') {
    return <p className="text-ink-muted">{translateUpdateText(locale, 'update.highlightsUnavailable')}</p>;
  }
  // With five notes, three are shown and the button counts two; with three or fewer there is no
  // button.
  const { visibleNotes, hiddenNotes } = splitReleaseNotes(releaseNotes);
  return (
    <div className="flex flex-col gap-2">
      {releaseTitle && <h3 className="font-semibold">{releaseTitle}</h3>}
      <NoteList notes={visibleNotes} roomy={roomy} />
      {hiddenNotes.length > 0 && (
        <button
          type="button"
          aria-expanded={isExpanded}
          className={classNames(textButtonStyle, 'self-start')}
          onClick={() => setExpanded(!isExpanded)}
        >
          {formatMoreHighlightsLabel(hiddenNotes.length, locale)}
          <ChevronDownIcon className={classNames('transition-[rotate]', isExpanded && 'rotate-180')} />
        </button>
      )}
      {isExpanded && <NoteList notes={hiddenNotes} />}
    </div>
  );
}

function NoteList({ notes, roomy = false }: { notes: readonly string[]; roomy?: boolean }) {
  return (
    <ul className="flex flex-col gap-2">
      {notes.map((note, position) => {
        // Without a usable title the whole trimmed note is the detail. Set inline, a title gets a
        // colon whichever separator the note had: "Чек | печать: да" reads "Чек: печать: да". On a
        // line of its own it needs none.
        const { title, detail } = splitReleaseNoteLine(note);
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two notes may read the same, and none ever moves.
          <li key={position}>
            {title && (
              <strong className={classNames('font-semibold', roomy && 'block')}>
                {roomy ? title : `${title}: `}
              </strong>
            )}
            {detail}
          </li>
        );
      })}
    </ul>
  );
}
