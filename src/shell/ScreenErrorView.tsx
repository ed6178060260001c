import { Button } from '../ui/Button';
import { useLocale } from '../ui/LocaleProvider';
import { PageContainer } from '../ui/PageContainer';
import { translateBootText } from './boot/boot-texts';

/** Stands in a screen's place when its code could not be loaded or it failed while drawing. */
export function ScreenErrorView() {
  const { locale } = useLocale();
  return (
    <PageContainer>
      <section role="alert" className="flex flex-col items-center gap-4 px-4 py-6 text-center">
        <h1 className="text-heading">{translateBootText(locale, 'boot.error.heading')}</h1>
        <Button look="primary" onClick={() => window.location.reload()}>
          {translateBootText(locale, 'boot.error.retry')}
        </Button>
      </section>
    </PageContainer>
  );
}
