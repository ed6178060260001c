// What a screen shows while its data are being read: real words and shimmering blocks in the shape of what comes.
import { Band } from './Band';
import { classNames } from './styles';

export interface LoadingShimmerProps {
  /** "inverse" on a dark ground that is not a hero. */
  tone?: 'normal' | 'inverse';
  /** Size and shape of the block. */
  className?: string;
}

export function LoadingShimmer({ tone = 'normal', className }: LoadingShimmerProps) {
  return (
    <span
      aria-hidden="true"
      className={classNames(
        'block animate-shimmer bg-size-[200%_100%] motion-reduce:animate-none',
        tone === 'inverse'
          ? 'bg-[linear-gradient(100deg,rgb(255_255_255/0.1)_30%,rgb(255_255_255/0.2)_50%,rgb(255_255_255/0.1)_70%)]'
          : 'bg-[linear-gradient(100deg,var(--color-shimmer)_30%,var(--color-shimmer-high)_50%,var(--color-shimmer)_70%)]',
        className ?? 'h-4 rounded-badge',
      )}
    />
  );
}

export function LoadingHeading({ title, detail }: { title: string; detail?: string }) {
  return (
    <div>
      <p className="text-heading">{title}</p>
      {detail && <p className="text-small text-ink-muted">{detail}</p>}
    </div>
  );
}

export interface ListLoadingStateProps {
  title: string;
  detail?: string;
  rows?: number;
  className?: string;
  /** False inside a region that already announces itself. */
  announce?: boolean;
}

export function ListLoadingState({
  title,
  detail,
  rows = 4,
  className,
  announce = true,
}: ListLoadingStateProps) {
  const liveRegion = announce ? ({ role: 'status', 'aria-live': 'polite' } as const) : {};
  return (
    <Band {...liveRegion} divided className={classNames('animate-fade-in-late', className)}>
      <div className="px-4 pt-3 pb-2">
        <LoadingHeading title={title} detail={detail} />
      </div>
      {Array.from({ length: rows }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
        <div key={row} className="flex items-center gap-3 px-4 py-3">
          <div className="min-w-0 flex-1 space-y-[8px]">
            <LoadingShimmer className="h-4 w-2/3 rounded-badge" />
            <LoadingShimmer className="h-3 max-w-[220px] rounded-badge" />
            <div className="flex gap-2">
              <LoadingShimmer className="h-5 w-16 rounded-badge" />
              <LoadingShimmer className="h-5 w-20 rounded-badge" />
            </div>
          </div>
          <LoadingShimmer className="size-8 rounded-full" />
        </div>
      ))}
    </Band>
  );
}

export interface DetailLoadingStateProps {
  title: string;
  detail: string;
  className?: string;
}

export function DetailLoadingState({ title, detail, className }: DetailLoadingStateProps) {
  return (
    <section role="status" aria-live="polite" className={classNames('animate-fade-in-late', className)}>
      <Band padded>
        <LoadingHeading title={title} detail={detail} />
        <LoadingShimmer className="mt-4 h-4 w-3/4 rounded-badge" />
        <LoadingShimmer className="mt-2 h-4 rounded-badge" />
        <div className="mt-4 grid grid-cols-2 gap-2">
          <LoadingShimmer className="h-20 rounded-field" />
          <LoadingShimmer className="h-20 rounded-field" />
        </div>
      </Band>
      <div className="grid gap-2 sm:grid-cols-2">
        <div className="bg-surface p-4 sm:rounded-toast">
          <LoadingShimmer className="h-20 rounded-field" />
        </div>
        <div className="bg-surface p-4 sm:rounded-toast">
          <LoadingShimmer className="h-20 rounded-field" />
        </div>
      </div>
    </section>
  );
}
