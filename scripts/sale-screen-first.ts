import type { Plugin } from 'vite';

/** The day begins on the sale screen: its code is fetched while that of the app itself still starts. */
export function saleScreenFirst(): Plugin {
  return {
    name: 'sale-screen-first',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (_html, { bundle = {} }) =>
        Object.values(bundle)
          .filter((file) => file.type === 'chunk' && file.name === 'sale')
          .map(({ fileName }) => ({
            tag: 'link',
            attrs: { rel: 'modulepreload', href: `/${fileName}`, crossorigin: true },
            injectTo: 'head',
          })),
    },
  };
}
