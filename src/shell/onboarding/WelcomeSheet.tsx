import type { UserRole } from '../../domain/records/app-settings';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Hero } from '../../ui/Hero';
import { useLocale } from '../../ui/LocaleProvider';
import { productWordmark } from '../boot/boot-texts';
import { type OnboardingTextKey, translateOnboardingText } from './onboarding-texts';

interface WelcomeSheetProps {
  role: UserRole;
  onStart: () => void;
  onSkip: () => void;
}

export function WelcomeSheet({ role, onStart, onSkip }: WelcomeSheetProps) {
  const { locale } = useLocale();
  const text = (key: OnboardingTextKey) => translateOnboardingText(locale, key);
  return (
    <BottomSheet
      title={text('mobileOnboarding.welcome.title')}
      description={text(`mobileOnboarding.welcome.${role}.description`)}
      onClose={onSkip}
      footer={
        <>
          <Button look="secondary" onClick={onSkip}>
            {text('mobileOnboarding.action.skip')}
          </Button>
          <Button onClick={onStart}>{text('mobileOnboarding.action.start')}</Button>
        </>
      }
    >
      <Hero className="-mx-4">
        <p className="text-ink-muted text-small">{productWordmark}</p>
        <h3 className="text-heading">{text('mobileOnboarding.welcome.heroTitle')}</h3>
        <p className="mt-1">{text(`mobileOnboarding.welcome.${role}.repeat`)}</p>
      </Hero>
      <p className="mt-3">{text('mobileOnboarding.welcome.noActions')}</p>
      <p className="mt-2 text-ink-muted">{text('mobileOnboarding.welcome.canSkip')}</p>
    </BottomSheet>
  );
}
