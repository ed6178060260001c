// The colour of a store or of a piece of clothing beside its name, which says it in words.
import { classNames } from './styles';

export interface ColorDotProps {
  /** Any CSS colour. */
  color: string;
  /** 20 px with an outline, for the colour of goods, which may be as white as the ground. */
  swatch?: boolean;
  className?: string;
}

export function ColorDot({ color, swatch = false, className }: ColorDotProps) {
  return (
    <span
      aria-hidden="true"
      className={classNames(
        'inline-block shrink-0 rounded-full',
        swatch ? 'size-5 border border-line-strong' : 'size-2.5',
        className,
      )}
      style={{ backgroundColor: color }}
    />
  );
}
