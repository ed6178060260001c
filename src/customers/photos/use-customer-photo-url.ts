import { useEffect, useState } from 'react';
import { getCachedPhotoUrl } from '../../platform/photo-urls';
import { loadCustomerPhotoUrl } from './load-photo';
import { type CustomerPhotoErrorKind, photoErrorKindOf } from './photo-errors';

export interface CustomerPhotoUrl {
  url: string | null;
  failure: CustomerPhotoErrorKind | null;
}

/** The photo's address as soon as it is there. What failed for want of a connection is asked for again when one is back. */
export function useCustomerPhotoUrl(
  customerId: string,
  photoId: string | null | undefined,
  isWanted = true,
): CustomerPhotoUrl {
  const [loaded, setLoaded] = useState<CustomerPhotoUrl & { photoId: string | null }>(nothingLoaded);
  const cachedUrl = photoId ? getCachedPhotoUrl(photoId) : null;
  const own = loaded.photoId === photoId ? loaded : nothingLoaded;
  const isMissing = cachedUrl === null;

  useEffect(() => {
    if (!photoId || !isWanted || !isMissing) return;
    let isCurrent = true;
    const keep = (result: CustomerPhotoUrl) => isCurrent && setLoaded({ photoId, ...result });
    const stopWaiting = () => window.removeEventListener('online', load);
    function load() {
      stopWaiting();
      loadCustomerPhotoUrl(customerId, photoId ?? '').then(
        (url) => keep({ url, failure: null }),
        (error: unknown) => {
          const failure = photoErrorKindOf(error);
          keep({ url: null, failure });
          if (isCurrent && failure === 'offline') window.addEventListener('online', load);
        },
      );
    }
    load();
    return () => {
      isCurrent = false;
      stopWaiting();
    };
  }, [customerId, photoId, isWanted, isMissing]);

  if (cachedUrl !== null) return { url: cachedUrl, failure: null };
  return { url: own.url, failure: own.failure };
}

const nothingLoaded = { photoId: null, url: null, failure: null };
