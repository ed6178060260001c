// A customer's round mark in lists and on the sale screen.
import { Avatar } from '../ui/Avatar';

export interface CustomerAvatarProps {
  name: string;
  size?: 'sm' | 'lg';
}

export function CustomerAvatar({ name, size = 'sm' }: CustomerAvatarProps) {
  return <Avatar large={size === 'lg'}>{customerInitials(name)}</Avatar>;
}

/** The first letters of the first two words. */
function customerInitials(name: string): string {
  const words = name.trim().split(/\s+/).slice(0, 2);
  return (
    words
      .map((word) => [...word][0] ?? '')
      .join('')
      .toUpperCase() || '?'
  );
}
