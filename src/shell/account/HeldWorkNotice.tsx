import { formatNumber } from '../../domain/format/numbers';
import { translateAuthText } from '../../session/account/auth-texts';
import { loadHeldWork } from '../../sync/account/held-work';
import { Alert } from '../../ui/Alert';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';

/** After a lost session: what was sold is safe, and who has to sign in for it. */
export function HeldWorkNotice() {
  const { locale } = useLocale();
  const held = useLiveQuery(loadHeldWork);
  if (!held || (held.unsentCount === 0 && !held.hasOpenCart && !held.hasForms)) return null;
  const { unsentCount, hasOpenCart, hasForms } = held;
  return (
    <Alert tone="warning" role="group">
      {unsentCount > 0 && (
        <p>
          {translateAuthText(locale, 'auth.login.heldRecords', { count: formatNumber(unsentCount, locale) })}
        </p>
      )}
      {hasOpenCart && <p>{translateAuthText(locale, 'auth.login.heldCart')}</p>}
      {hasForms && <p>{translateAuthText(locale, 'auth.login.heldForms')}</p>}
    </Alert>
  );
}
