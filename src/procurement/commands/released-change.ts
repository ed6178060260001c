import type { AuthSession } from '../../domain/records/session';
import { TranslatedError } from '../../domain/text/validation-texts';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { writeChange } from '../../sync/queue/write-change';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { askClientCapability } from '../../update/client-capabilities';
import { type RefusalKey, refusal } from '../rules/refusal-texts';

/**
 * For a change that older builds can't read. The server's answer takes up to five seconds, and all windows would wait
 * for it in the turn: so the change is checked, the server is asked, and the turn checks again. Nothing is asked when
 * there is nothing to change.
 */
export async function writeReleasedChange<Result>({
  session,
  requiredVersionCode,
  refusalKey,
  prepare,
}: {
  session: AuthSession | null;
  requiredVersionCode: number;
  refusalKey: RefusalKey;
  prepare: Parameters<typeof writeChange<Result>>[1];
}): Promise<Result> {
  const { commands, result } = await prepare(await loadOverlayPendingChanges());
  if (commands.length === 0) return result;
  const { status } = await askClientCapability(requiredVersionCode);
  if (status === 'unavailable') {
    throw new TranslatedError((locale) =>
      translateAppShellText(locale, 'appShell.sync.recovery.noConnection'),
    );
  }
  if (status !== 'ready') throw refusal(refusalKey);
  return writeChange(session, prepare);
}
