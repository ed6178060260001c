/** Addresses under which the page shows customer photos; each photo's image is held once. */
export const photoObjectUrlCache = new Map<string, string>();

export function getCachedPhotoUrl(photoId: string): string | null {
  return photoObjectUrlCache.get(photoId) ?? null;
}

export function cachePhotoUrl(photoId: string, image: Blob): string {
  const cached = photoObjectUrlCache.get(photoId);
  if (cached !== undefined) return cached;
  const url = URL.createObjectURL(image);
  photoObjectUrlCache.set(photoId, url);
  return url;
}

/** Called whenever the business data leave the device. */
export function revokePhotoUrls(): void {
  for (const url of photoObjectUrlCache.values()) URL.revokeObjectURL(url);
  photoObjectUrlCache.clear();
}
