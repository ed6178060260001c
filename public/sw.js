// Nothing registers a worker any more. Phones on which an older build did get this one: it takes over, hands the
// windows that the older one served the newest page, and is gone.

const speechModelCache = 'transformers-cache';

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(retire()));

async function retire() {
  const windows = await self.clients.matchAll({ type: 'window' });
  const names = await caches.keys();
  await Promise.all(names.filter((name) => name !== speechModelCache).map((name) => caches.delete(name)));
  await self.registration.unregister();
  // Not awaited: the new page waits until this worker is active.
  for (const page of windows) page.navigate(page.url);
}
