import { copyTextToClipboardChecked } from './clipboard';
import { canShareText, shareText } from './native-share';

/** Gives how the text left the app; "cancelled" when the user closed the share sheet. */
export async function shareOrCopyText(
  title: string,
  text: string,
): Promise<'shared' | 'copied' | 'cancelled'> {
  if (canShareText()) {
    try {
      await shareText({ title, text });
      return 'shared';
    } catch (error) {
      if (error instanceof Error && error.name === 'AbortError') return 'cancelled';
    }
  }
  await copyTextToClipboardChecked(text);
  return 'copied';
}
