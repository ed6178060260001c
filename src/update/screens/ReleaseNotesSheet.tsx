/*
 * Puts the release notes into a bottom sheet with a confirming button. It holds no state of its
 * own: the caller decides when it is shown and takes it away on onClose.
 */
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import type { ReleaseText } from '../release-notes';
import { translateUpdateText } from '../update-texts';
import { ReleaseNotes } from './ReleaseNotes';

export interface ReleaseNotesSheetProps extends ReleaseText {
  onClose: () => void;
}

export function ReleaseNotesSheet({ releaseTitle, releaseNotes, onClose }: ReleaseNotesSheetProps) {
  const { locale } = useLocale();
  // The confirming button and the sheet's own closing lead to the same callback, so the caller
  // cannot tell them apart and treats both as having closed the notes.
  return (
    <BottomSheet
      compact
      title={translateUpdateText(locale, 'update.highlightsTitle')}
      closeLabel={translateUpdateText(locale, 'update.releaseNotes.close')}
      footer={
        <Button className="w-full" onClick={onClose}>
          {translateUpdateText(locale, 'update.releaseNotes.confirm')}
        </Button>
      }
      onClose={onClose}
    >
      <ReleaseNotes roomy releaseTitle={releaseTitle} releaseNotes={releaseNotes} />
    </BottomSheet>
  );
}
