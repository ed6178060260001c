/** The native shell brings the app's files itself; a worker or cache of an older build would only stand in their way. */
export async function removeServiceWorkersAndCaches(): Promise<void> {
  const { serviceWorker } = navigator as Partial<Navigator>;
  const registrations = (await serviceWorker?.getRegistrations()) ?? [];
  const names = 'caches' in globalThis ? await caches.keys() : [];
  await Promise.allSettled([
    ...registrations.map((registration) => registration.unregister()),
    ...names.map((name) => caches.delete(name)),
  ]);
}
