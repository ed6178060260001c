import { HourglassIcon } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { translateAppShellText } from '../sync/status/app-shell-texts';
import { Band } from '../ui/Band';
import { EmptyState } from '../ui/EmptyState';
import { useLocale } from '../ui/LocaleProvider';
import { PageContainer } from '../ui/PageContainer';
import { PageHeader } from '../ui/PageHeader';
import { secondaryButtonStyle } from '../ui/styles';
import { useText } from '../ui/use-text';
import { bottomNavigationTabs, isBottomTabActive } from './navigation/tabs';

const notReadyYet = {
  ru: 'Этот раздел ещё готовится.',
  'uz-Latn': 'Bu boʻlim hali tayyorlanmoqda.',
};

/** Stands in for a screen that is still to come. */
export function ComingPage() {
  const { locale, t } = useLocale();
  const text = useText(translateAppShellText);
  const { pathname } = useLocation();
  const tab = bottomNavigationTabs.find(({ root }) => isBottomTabActive(root, pathname));
  return (
    <PageContainer>
      <PageHeader title={tab ? t(tab.label) : text('appShell.header.settings')} />
      <Band>
        <EmptyState
          icon={<HourglassIcon className="size-7" />}
          title={notReadyYet[locale]}
          action={
            pathname !== '/' && (
              <Link to="/" className={secondaryButtonStyle}>
                {t('route.notFound.home')}
              </Link>
            )
          }
        />
      </Band>
    </PageContainer>
  );
}
