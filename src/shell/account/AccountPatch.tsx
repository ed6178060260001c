import { type ReactNode, useLayoutEffect } from 'react';
import { LocaleSelector } from '../../ui/LocaleSelector';
import { classNames } from '../../ui/styles';

/** The leather patch that the account screens open with: languages at the top, the name at the bottom. */
export function AccountPatch({ className, children }: { className?: string; children: ReactNode }) {
  useLayoutEffect(() => {
    toTop();
    return toTop;
  }, []);
  return (
    <header className="bg-band pt-[env(safe-area-inset-top)] text-on-band">
      <div
        className={classNames(
          'relative flex flex-col justify-between gap-4 px-6 pt-5 pb-6',
          'before:pointer-events-none before:absolute before:inset-2 before:rounded-field before:border-2 before:border-on-band/50 before:border-dashed in-data-[theme=dark]:before:border-action',
          className,
        )}
      >
        <div className="self-end">
          <LocaleSelector variant="auth" />
        </div>
        {children}
      </div>
    </header>
  );
}

/** On a low phone the buttons are scrolled to: neither these screens nor the first one after them begin half-way down. */
const toTop = () => window.scrollTo({ left: 0, top: 0, behavior: 'instant' });
