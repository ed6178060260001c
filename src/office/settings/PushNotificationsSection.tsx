/*
 * Shows the state of push notifications on this device and, where an action makes sense, a button
 * to enable them or check again. The provider owns the status and the enable action; this section
 * only maps the status to a text and a tone. Where push isn't supported it draws nothing.
 */
import { usePushNotifications } from '../../session/push/PushNotificationsProvider';
import type { PushNotificationStatus } from '../../session/push/push-registration';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { translateSettingsText } from './settings-texts';

/**
 * The satisfies clause makes a status without an entry a compile error, while as const keeps each
 * state literal for building the text keys. The state is the middle part of the key, so
 * 'server-unconfigured' becomes serverUnconfigured, and 'not-applicable' borrows the texts of
 * prompt.
 */
const presentations = {
  checking: { state: 'checking', tone: 'info' },
  registering: { state: 'registering', tone: 'info' },
  enabled: { state: 'enabled', tone: 'success' },
  'server-unconfigured': { state: 'serverUnconfigured', tone: 'warning' },
  denied: { state: 'denied', tone: 'warning' },
  error: { state: 'error', tone: 'danger' },
  prompt: { state: 'prompt', tone: 'info' },
  'not-applicable': { state: 'prompt', tone: 'info' },
} as const satisfies Record<PushNotificationStatus, { state: string; tone: string }>;

/**
 * Statuses that are settled or still in progress; the button is hidden for them.
 */
const needsNothing: readonly PushNotificationStatus[] = ['enabled', 'checking', 'registering'];

/** Whether this phone rings when a seller sells. */
export function PushNotificationsSection() {
  const t = useText(translateSettingsText);
  const { locale } = useLocale();
  const { supported, status, errorMessage, enable } = usePushNotifications();
  // Has to stay below the hooks, since React requires the same hooks to run on every render.
  if (!supported) return null;
  const { state, tone } = presentations[status];
  // The provider's own message is shown in the Russian interface only. Other languages, and a
  // status without a message, get the translated description of the state.
  const detail = locale === 'ru' ? errorMessage : null;
  return (
    <Band
      title={t('mobileSettings.section.notifications.title')}
      caption={t('mobileSettings.notifications.deviceKicker')}
    >
      <div className="grid gap-3 px-4 pb-4">
        <div>
          <p className="font-semibold">{t('mobileSettings.notifications.title')}</p>
          <p className="text-small text-pretty text-ink-muted">
            {t('mobileSettings.notifications.description')}
          </p>
        </div>
        <Alert tone={tone} role="status">
          <p className="font-semibold">{t(`mobileSettings.notifications.status.${state}.label`)}</p>
          <p>{detail ?? t(`mobileSettings.notifications.status.${state}.description`)}</p>
        </Alert>
        {!needsNothing.includes(status) && (
          <Button look="secondary" compact onClick={() => void enable()}>
            {t(
              status === 'prompt'
                ? 'mobileSettings.notifications.enable'
                : 'mobileSettings.notifications.retry',
            )}
          </Button>
        )}
      </div>
    </Band>
  );
}
