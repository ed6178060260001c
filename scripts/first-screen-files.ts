import type { HtmlTagDescriptor, Plugin } from 'vite';

/** What the first screen needs is fetched while the code of the app itself still starts: its own code and the fonts. */
export function firstScreenFiles(): Plugin {
  return {
    name: 'first-screen-files',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (_html, { bundle = {} }) =>
        Object.values(bundle).flatMap((file) => {
          const link = (attrs: HtmlTagDescriptor['attrs']): HtmlTagDescriptor => ({
            tag: 'link',
            attrs: { ...attrs, href: `/${file.fileName}`, crossorigin: true },
            injectTo: 'head',
          });
          // The day begins on the sale screen.
          if (file.type === 'chunk') return file.name === 'sale' ? link({ rel: 'modulepreload' }) : [];
          return file.fileName.endsWith('.woff2')
            ? link({ rel: 'preload', as: 'font', type: 'font/woff2' })
            : [];
        }),
    },
  };
}
