// A small turning ring in the colour of the text around it. Whoever shows it says in words that he is busy.
import { classNames } from './styles';

export function Spinner({ className = '' }: { className?: string }) {
  return (
    <span
      aria-hidden="true"
      className={classNames(
        'relative inline-block size-4 shrink-0 animate-turn rounded-full motion-reduce:animate-none',
        'before:absolute before:inset-0 before:rounded-full before:border-2 before:border-current before:opacity-30',
        'after:absolute after:inset-0 after:rounded-full after:border-2 after:border-transparent after:border-t-current',
        className,
      )}
    />
  );
}
