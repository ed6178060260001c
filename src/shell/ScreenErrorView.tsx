import { CircleAlert } from 'lucide-react';
import { Band } from '../ui/Band';
import { Button } from '../ui/Button';
import { EmptyState } from '../ui/EmptyState';
import { useLocale } from '../ui/LocaleProvider';
import { PageContainer } from '../ui/PageContainer';
import { translateBootText } from './boot/boot-texts';

/** Stands in a screen's place when its code could not be loaded or it failed while drawing. */
export function ScreenErrorView() {
  const { locale } = useLocale();
  return (
    <PageContainer>
      <Band role="alert">
        <EmptyState
          icon={<CircleAlert className="size-7" />}
          title={<h1>{translateBootText(locale, 'boot.error.heading')}</h1>}
          action={
            <Button onClick={() => window.location.reload()}>
              {translateBootText(locale, 'boot.error.retry')}
            </Button>
          }
        />
      </Band>
    </PageContainer>
  );
}
