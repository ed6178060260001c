// Runs before anything is drawn, so that the first frame already has the chosen language and theme.
(() => {
  let locale = 'ru';
  let theme = null;
  try {
    if (localStorage.getItem('quillet:ui-locale') === 'uz-Latn') locale = 'uz-Latn';
    const stored = localStorage.getItem('quillet:theme-mode');
    if (stored === 'dark' || stored === 'light') theme = stored;
  } catch {
    // A store that cannot be read leaves the defaults. Firefox then refuses this channel too, and the app would not even
    // load to say so. The database's library works without it.
    delete window.BroadcastChannel;
  }
  theme ??= window.matchMedia?.('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';

  const root = document.documentElement;
  root.lang = locale;
  root.dataset.uiLocale = locale;
  root.dataset.theme = theme;
  root.style.colorScheme = theme;
  document
    .querySelector('meta[name="theme-color"]')
    ?.setAttribute('content', theme === 'dark' ? '#09111f' : '#af6f2d');

  // The browser takes its time to find the database: it does so while the code is loaded.
  window.indexedDB?.databases?.().catch(() => undefined);
})();
