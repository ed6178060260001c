// The topstitch: below it stands the sum of what is above.
import { classNames } from './styles';

export function Seam({ className }: { className?: string }) {
  return (
    <div
      aria-hidden="true"
      className={classNames('my-2 border-t-2 border-dashed border-action', className)}
    />
  );
}
