/*
 * Starts from the entry chunk once a build is written, follows its static imports, and logs the
 * summed gzip sizes of those scripts and the styles they import.
 */
import { gzipSync } from 'node:zlib';
import type { Plugin, Rolldown } from 'vite';

/** Prints what a phone must fetch before the first screen: the entry, what it imports at once, and the styles. */
export function firstLoadSize(): Plugin {
  return {
    name: 'first-load-size',
    apply: 'build',
    writeBundle(_options, bundle) {
      const entry = Object.values(bundle).find((file) => file.type === 'chunk' && file.isEntry);
      if (entry?.type !== 'chunk') return;
      const scripts = withStaticImports(entry, bundle);
      const styles = scripts.flatMap((chunk) => [...(chunk.viteMetadata?.importedCss ?? [])]);
      const bytes = [...scripts.map((chunk) => chunk.code), ...styles.map((name) => sourceOf(bundle[name]))]
        .map((source) => gzipSync(source).length)
        .reduce((sum, size) => sum + size, 0);
      console.log(`\nFirst load: ${(bytes / 1024).toFixed(0)} kB compressed, in ${scripts.length} scripts.`);
    },
  };
}

function withStaticImports(
  entry: Rolldown.OutputChunk,
  bundle: Rolldown.OutputBundle,
): Rolldown.OutputChunk[] {
  const found = new Set([entry]);
  // The loop over a Set also reaches what is added while it runs, so imports of imports are
  // followed. A chunk found before is not walked again, which ends cycles.
  for (const chunk of found) {
    for (const name of chunk.imports) {
      const imported = bundle[name];
      if (imported?.type === 'chunk') found.add(imported);
    }
  }
  return [...found];
}

function sourceOf(file: Rolldown.OutputAsset | Rolldown.OutputChunk | undefined): string | Uint8Array {
  // A name that the bundle lacks counts as an empty source, not as an error.
  return file?.type === 'asset' ? file.source : '';
}
