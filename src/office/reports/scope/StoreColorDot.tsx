import { ColorDot } from '../../../ui/ColorDot';

/** A store without a colour of its own gets the one of what is pressed. */
export function StoreColorDot({ color, className }: { color: string | null; className?: string }) {
  return <ColorDot color={color ?? 'var(--color-action)'} className={className} />;
}
