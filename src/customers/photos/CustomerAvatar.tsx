// A customer's round mark in lists, on the sale screen and on his own page: his photo, else his initials.
import { useEffect, useRef, useState } from 'react';
import { Avatar } from '../../ui/Avatar';
import { CloudOffIcon } from '../../ui/icons';
import { useText } from '../../ui/use-text';
import { translatePhotoText } from './photo-texts';
import { useCustomerPhotoUrl } from './use-customer-photo-url';

export interface CustomerAvatarProps {
  customerId: string;
  photoId: string | null | undefined;
  name: string;
  size?: 'sm' | 'lg';
}

export function CustomerAvatar({ customerId, photoId, name, size = 'sm' }: CustomerAvatarProps) {
  const text = useText(translatePhotoText);
  const ref = useRef<HTMLSpanElement>(null);
  const isNear = useVisibilityLatch(ref, Boolean(photoId));
  const { url, failure } = useCustomerPhotoUrl(customerId, photoId, isNear);
  return (
    <span ref={ref} className="relative inline-flex shrink-0 self-start">
      <Avatar large={size === 'lg'}>
        {url ? <img src={url} alt="" draggable={false} /> : customerInitials(name)}
      </Avatar>
      {failure === 'offline' && (
        <span
          role="img"
          aria-label={text('customers.photo.needsInternet')}
          title={text('customers.photo.needsInternet')}
          className="absolute -right-1 -bottom-1 flex size-5 items-center justify-center rounded-full bg-surface text-ink-muted"
        >
          <CloudOffIcon className="size-3.5" />
        </span>
      )}
    </span>
  );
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

/** True from the moment that the element comes near what is seen, and for good. */
function useVisibilityLatch(ref: React.RefObject<HTMLElement | null>, isWatched: boolean): boolean {
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    if (!isWatched || isNear || ref.current === null) return;
    const watcher = new IntersectionObserver(
      (entries) => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) setNear(true);
      },
      { rootMargin: '240px' },
    );
    watcher.observe(ref.current);
    return () => watcher.disconnect();
  }, [ref, isWatched, isNear]);
  return isNear;
}
