// A page whose data are read first: its header stands at once, and under it what there is to say at the moment: that it
// is reading, that it has failed, that there is nothing yet, or the content itself.
import type { ReactNode } from 'react';
import type { UiLocale } from '../domain/text/translate';
import { Alert } from './Alert';
import { Band } from './Band';
import { Button } from './Button';
import { useLocale } from './LocaleProvider';
import { PageContainer, PageEnter } from './PageContainer';

const retryLabels: Record<UiLocale, string> = { ru: 'Повторить', 'uz-Latn': 'Qayta urinish' };

export interface PageFrameProps<Data> {
  /** A `PageHeader` or a `BackRow`; it must not need the data. */
  header?: ReactNode;
  /** Undefined until it has been read. */
  data: Data | undefined;
  /** Stands there until then, a `ListLoadingState` or a `DetailLoadingState`. */
  loading: ReactNode;
  /**
   * Why the server gave no data; those that are there already stay. A read of the device that fails ends in the view
   * for failed screens by itself.
   */
  error?: ReactNode;
  onRetry?: () => void;
  retryLabel?: string;
  /** Given while there is nothing to show, an `EmptyState`. */
  empty?: ReactNode;
  className?: string;
  children: (data: Data) => ReactNode;
}

export function PageFrame<Data>({ header, className, ...content }: PageFrameProps<Data>) {
  return (
    <PageEnter className="flex flex-col">
      <PageContainer className={className ?? 'flex-1'}>
        {header}
        <Content {...content} />
      </PageContainer>
    </PageEnter>
  );
}

function Content<Data>({
  data,
  loading,
  error,
  onRetry,
  retryLabel,
  empty,
  children,
}: Omit<PageFrameProps<Data>, 'header' | 'className'>) {
  const { locale } = useLocale();
  if (data !== undefined) return empty ? <Band>{empty}</Band> : children(data);
  if (!error) return loading;
  return (
    <Band padded>
      <Alert
        action={
          onRetry && (
            <Button look="secondary" compact onClick={onRetry}>
              {retryLabel ?? retryLabels[locale]}
            </Button>
          )
        }
      >
        {error}
      </Alert>
    </Band>
  );
}
