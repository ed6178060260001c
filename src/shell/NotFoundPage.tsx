import { useEffect, useRef } from 'react';
import { Link } from 'react-router';
import { useLocale } from '../ui/LocaleProvider';
import { PageContainer } from '../ui/PageContainer';
import { primaryButtonStyle } from '../ui/styles';

export function NotFoundPage() {
  const { t } = useLocale();
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => heading.current?.focus(), []);

  return (
    <PageContainer>
      <section aria-labelledby="not-found" className="flex flex-col items-center gap-4 px-4 py-6 text-center">
        <p aria-hidden className="text-ink-faint text-small">
          404
        </p>
        <h1 id="not-found" ref={heading} tabIndex={-1} className="text-title outline-none">
          {t('route.notFound.heading')}
        </h1>
        <p className="text-ink-muted [@media(orientation:landscape)_and_(max-height:639px)]:hidden">
          {t('route.notFound.detail')}
        </p>
        <Link to="/" replace className={primaryButtonStyle}>
          {t('route.notFound.home')}
        </Link>
      </section>
    </PageContainer>
  );
}
