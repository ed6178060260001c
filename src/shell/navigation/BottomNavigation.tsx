import { Link, useLocation } from 'react-router';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { triggerLightHaptic } from '../../ui/haptics';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames } from '../../ui/styles';
import { bottomNavigationTabs, bottomTabIcons, bottomTabTourIds, isBottomTabActive } from './tabs';

const columns: Record<number, string> = { 3: 'grid-cols-3', 4: 'grid-cols-4' };

/** A bar under the thumb, and a rail at the left edge where the screen has room for one. */
export function BottomNavigation() {
  const { t } = useLocale();
  const { pathname } = useLocation();
  const { canViewToday } = useCurrentCapabilities();
  const tabs = bottomNavigationTabs.filter(({ root }) => root !== '/' || canViewToday);
  const activeIndex = tabs.findIndex(({ root }) => isBottomTabActive(root, pathname));

  return (
    <nav
      aria-label={t('navigation.primaryLabel')}
      className={classNames(
        'fixed inset-x-0 bottom-0 z-20 border-t border-line bg-surface pb-[env(safe-area-inset-bottom)]',
        'roomy:top-[calc(56px+env(safe-area-inset-top))] roomy:right-auto roomy:w-(--nav-width) roomy:border-t-0 roomy:border-r',
      )}
    >
      <ul
        className={classNames(
          'relative grid roomy:grid-cols-1 roomy:gap-2 roomy:p-2',
          columns[tabs.length] ?? 'grid-cols-5',
        )}
      >
        {activeIndex >= 0 && (
          <li
            aria-hidden="true"
            className="pointer-events-none absolute -top-px left-0 flex justify-center transition-[translate] duration-slow sm:hidden"
            style={{ width: `${100 / tabs.length}%`, translate: `${activeIndex * 100}% 0` }}
          >
            <span className="h-[3px] w-[48px] rounded-b-bar bg-action" />
          </li>
        )}
        {tabs.map(({ root, label }, index) => {
          const Icon = bottomTabIcons[root];
          const isActive = index === activeIndex;
          return (
            <li key={root} className="min-w-0">
              <Link
                to={root}
                data-tour={bottomTabTourIds[root]}
                aria-current={isActive ? 'page' : undefined}
                onClick={() => {
                  if (!isActive) void triggerLightHaptic();
                  window.scrollTo({ left: 0, top: 0, behavior: 'instant' });
                }}
                className={classNames(
                  'focus-inside flex min-h-[64px] flex-col items-center justify-center gap-1 px-0.5 text-center',
                  'transition-[scale,color,background-color] active:scale-[0.97] roomy:rounded-field',
                  isActive ? 'font-semibold text-action-ink sm:bg-action-tint' : 'font-medium text-ink-muted',
                )}
              >
                <Icon aria-hidden="true" className="size-[min(1.5rem,7vw)]" />
                <span className="line-clamp-2 text-[length:min(0.75rem,4vw)] leading-[1.333]">
                  {t(label)}
                </span>
              </Link>
            </li>
          );
        })}
      </ul>
    </nav>
  );
}
