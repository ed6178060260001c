import type { Plugin, Rolldown } from 'vite';

/** The day begins on this screen. */
const firstScreen = 'sale';
/** The start and the first taps call much of these, and would wait for each function that is not compiled yet. */
const compiledAhead = ['react', 'libraries', firstScreen];

/**
 * What the first screen needs is fetched all at once, while a phone's cores read one file each. They compile there
 * what draws it as well, and not function by function while the user waits.
 */
export function firstScreenFiles(): Plugin {
  return {
    name: 'first-screen-files',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (html, { bundle = {}, chunk: app }) => {
        const files = Object.values(bundle);
        const link = (attrs: string, { fileName }: { fileName: string }) =>
          `    <link ${attrs} href="/${fileName}" crossorigin>\n`;
        const codeLinks = files
          .filter(
            ({ fileName, name = '' }) =>
              [app?.fileName, ...(app?.imports ?? [])].includes(fileName) || name === firstScreen,
          )
          .map((file) => link('rel="modulepreload"', file));
        const fontLinks = files
          .filter(({ fileName }) => fileName.endsWith('.woff2'))
          .map((file) => link('rel="preload" as="font" type="font/woff2"', file));
        // The script in the head keeps the page waiting: the code is asked for before it, the fonts after all else.
        return html
          .replace(charset, [charset, ...codeLinks].join(''))
          .replace('  </head>', [...fontLinks, '  </head>'].join(''));
      },
    },
    generateBundle: {
      order: 'post',
      handler: (_options, bundle) => {
        const chunks = Object.values(bundle).filter((file): file is Rolldown.OutputChunk => 'code' in file);
        for (const chunk of chunks.filter(({ name }) => compiledAhead.includes(name))) {
          chunk.code = `//# allFunctionsCalledOnLoad\n${chunk.code}`;
        }
      },
    },
  };
}

const charset = '    <meta charset="utf-8" />\n';
