import { usePushNotifications } from '../../session/push/PushNotificationsProvider';
import type { PushNotificationStatus } from '../../session/push/push-registration';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { errorBoxStyle, infoBoxStyle, successBoxStyle, warningBoxStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translateSettingsText } from './settings-texts';

const presentations = {
  checking: { state: 'checking', look: infoBoxStyle },
  registering: { state: 'registering', look: infoBoxStyle },
  enabled: { state: 'enabled', look: successBoxStyle },
  'server-unconfigured': { state: 'serverUnconfigured', look: warningBoxStyle },
  denied: { state: 'denied', look: warningBoxStyle },
  error: { state: 'error', look: errorBoxStyle },
  prompt: { state: 'prompt', look: 'rounded-field bg-sunken p-3 text-small text-ink-muted' },
  'not-applicable': { state: 'prompt', look: 'rounded-field bg-sunken p-3 text-small text-ink-muted' },
} as const satisfies Record<PushNotificationStatus, { state: string; look: string }>;

const needsNothing: readonly PushNotificationStatus[] = ['enabled', 'checking', 'registering'];

/** Whether this phone rings when a seller sells. */
export function PushNotificationsSection() {
  const t = useText(translateSettingsText);
  const { locale } = useLocale();
  const { supported, status, errorMessage, enable } = usePushNotifications();
  if (!supported) return null;
  const { state, look } = presentations[status];
  const detail = locale === 'ru' ? errorMessage : null;
  return (
    <Band
      headingLevel={3}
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
        <div role="status" className={look}>
          <p className="font-semibold">{t(`mobileSettings.notifications.status.${state}.label`)}</p>
          <p>{detail ?? t(`mobileSettings.notifications.status.${state}.description`)}</p>
        </div>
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
