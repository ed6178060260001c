// The frame of every page, and the soft entry of its content.
import type { ReactNode } from 'react';
import { classNames } from './styles';

interface PageProps {
  className?: string;
  children?: ReactNode;
}

/** On a phone bands reach both edges of the screen; from 640 px on they get margins. */
export function PageContainer({ className, children }: PageProps) {
  return (
    <div
      className={classNames(
        'mx-auto flex min-h-full w-full min-w-0 max-w-[1600px] flex-col sm:px-4 sm:py-4 lg:px-6',
        className,
      )}
    >
      {children}
    </div>
  );
}

export function PageEnter({ className, children }: PageProps) {
  return <div className={classNames('animate-fade-in', className?.trim())}>{children}</div>;
}
