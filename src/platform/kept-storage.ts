/** Asks the browser to keep the app's data when the phone runs short of space. It decides alone, or asks the user once. */
export async function askToKeepData(): Promise<void> {
  const { storage } = navigator;
  // Only pages with a certificate have it.
  if (!storage?.persist) return;
  try {
    if (!(await storage.persisted())) await storage.persist();
  } catch {
    // A browser that refuses keeps the data as long as it can, as before.
  }
}
