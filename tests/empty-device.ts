// One browser runs many test files after another: each of them begins on a device that nobody has used.
localStorage.clear();
sessionStorage.clear();
for (const { name } of await indexedDB.databases()) {
  if (name === undefined) continue;
  await new Promise<void>((resolve, reject) => {
    const deletion = indexedDB.deleteDatabase(name);
    deletion.onsuccess = () => resolve();
    deletion.onerror = () => reject(deletion.error);
  });
}

export {};
