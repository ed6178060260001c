import { readFileWithinLimits } from '../../platform/http';
import { cachePhotoUrl, getCachedPhotoUrl } from '../../platform/photo-urls';
import { CustomerPhotoError } from './photo-errors';
import { requestStoredPhoto } from './photo-requests';

const maxConcurrentPhotoDownloads = 3;

/** The server said that it has no such photo; asking again is of no use. */
const missingPhotoIds = new Set<string>();
const photoDownloadsInFlight = new Map<string, Promise<string>>();

/** An address under which the page shows the photo. However many ask for it, it is downloaded once. */
export async function loadCustomerPhotoUrl(customerId: string, photoId: string): Promise<string> {
  const cached = getCachedPhotoUrl(photoId);
  if (cached !== null) return cached;
  if (missingPhotoIds.has(photoId)) throw new CustomerPhotoError('failed');
  const running = photoDownloadsInFlight.get(photoId);
  if (running) return running;
  const download = inTurn(() => downloadCustomerPhoto(customerId, photoId)).finally(() =>
    photoDownloadsInFlight.delete(photoId),
  );
  photoDownloadsInFlight.set(photoId, download);
  return download;
}

let runningCount = 0;
const waiting: (() => void)[] = [];

/** A few at once, the others in the order in which they came. */
async function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  if (runningCount >= maxConcurrentPhotoDownloads) await new Promise<void>((start) => waiting.push(start));
  else runningCount += 1;
  try {
    return await work();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else runningCount -= 1;
  }
}

async function downloadCustomerPhoto(customerId: string, photoId: string): Promise<string> {
  const response = await requestStoredPhoto(customerId, photoId);
  if (response.status === 404) missingPhotoIds.add(photoId);
  if (!response.ok) throw new CustomerPhotoError('failed');
  const photo = await readFileWithinLimits(response).catch(() => {
    throw new CustomerPhotoError('offline');
  });
  return cachePhotoUrl(photoId, photo);
}
