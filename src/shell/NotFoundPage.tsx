import { useEffect, useRef } from 'react';
import { Link } from 'react-router';
import { Band } from '../ui/Band';
import { useLocale } from '../ui/LocaleProvider';
import { PageContainer } from '../ui/PageContainer';
import { classNames, primaryButtonStyle } from '../ui/styles';

export function NotFoundPage() {
  const { t } = useLocale();
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => heading.current?.focus(), []);

  return (
    <PageContainer>
      <Band aria-labelledby="not-found" className="flex flex-col items-center px-4 py-6 text-center">
        <p aria-hidden className="text-ink-faint text-small">
          404
        </p>
        <h1 id="not-found" ref={heading} tabIndex={-1} className="text-balance text-title outline-none">
          {t('route.notFound.heading')}
        </h1>
        <p className="mt-1 text-balance text-ink-muted [@media(orientation:landscape)_and_(max-height:639px)]:hidden">
          {t('route.notFound.detail')}
        </p>
        <Link to="/" replace className={classNames(primaryButtonStyle, 'mt-4')}>
          {t('route.notFound.home')}
        </Link>
      </Band>
    </PageContainer>
  );
}
