/*
 * Puts the settings page together from its sections. Everyone gets the account, the appearance and
 * the restart of the onboarding; the seasons, the staff and the push notifications are added for
 * an owner only. The panel loads and saves nothing: each section handles its own data, and the
 * restart is passed on to the session shell.
 */
import { requestOnboardingRestart } from '../../session/shell-requests';
import { Button } from '../../ui/Button';
import { PageFrame } from '../../ui/PageFrame';
import { BackRow, PageHeader } from '../../ui/PageHeader';
import { bandStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { StaffAdministrationSection } from '../staff/StaffAdministrationSection';
import { AccountSection } from './AccountSection';
import { AppearanceSection } from './AppearanceSection';
import { PushNotificationsSection } from './PushNotificationsSection';
import { SeasonMonthsSection } from './SeasonMonthsSection';
import { translateSettingsText } from './settings-texts';

interface SettingsPanelProps {
  /**
   * Chooses the header texts and the owner's sections. It governs only what is displayed;
   * AccountSection reads ownership for itself.
   */
  isOwner: boolean;
  /** Back to the reports, where the owner comes from. */
  onBack?: () => void;
}

/**
 * With onBack given, a back row opens the header and the line below it drops its top padding;
 * without it, that line comes first and needs the padding.
 */
export function SettingsPanel({ isOwner, onBack }: SettingsPanelProps) {
  const t = useText(translateSettingsText);
  return (
    <PageFrame data={isOwner} loading={null}>
      {() => (
        <>
          <div className={bandStyle}>
            {onBack && <BackRow label={t('mobileSettings.reports.title')} onBack={onBack} />}
            <p className={onBack ? 'px-4 text-small text-ink-muted' : 'px-4 pt-3 text-small text-ink-muted'}>
              {t(isOwner ? 'mobileSettings.owner.kicker' : 'mobileSettings.seller.kicker')}
            </p>
            <PageHeader
              className="pt-0!"
              title={t('mobileSettings.title')}
              status={t(isOwner ? 'mobileSettings.owner.subtitle' : 'mobileSettings.seller.subtitle')}
            />
          </div>
          <AccountSection />
          <AppearanceSection />
          {isOwner && (
            <>
              <SeasonMonthsSection />
              <StaffAdministrationSection />
              <PushNotificationsSection />
            </>
          )}
          <div className="px-4 pb-4 text-center">
            <Button look="text" className="text-ink-muted!" onClick={requestOnboardingRestart}>
              {t('mobileSettings.owner.restartOnboarding')}
            </Button>
          </div>
        </>
      )}
    </PageFrame>
  );
}
