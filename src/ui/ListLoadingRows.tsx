import { LoadingShimmer } from './loading';

/** The shape of a list that is still being read, with its word for those who can't see it. */
export function ListLoadingRows({ label }: { label: string }) {
  return (
    <div role="status" className="-mx-4 divide-y divide-line">
      <p className="px-4 py-3 text-small text-ink-muted">{label}</p>
      {[0, 1, 2, 3, 4].map((row) => (
        <div key={row} className="grid gap-2 px-4 py-4">
          <LoadingShimmer className="h-4 w-2/3 rounded-badge" />
          <LoadingShimmer className="h-3 max-w-[220px] rounded-badge" />
        </div>
      ))}
    </div>
  );
}
