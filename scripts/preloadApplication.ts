import type { HtmlTagDescriptor, Plugin, Rollup } from 'vite';

/**
 * The start page imports the application only once the language is set. With this the built page asks for all that
 * it will import at once, so that no request waits for another.
 */
export function preloadApplication(): Plugin {
  return {
    name: 'preload-application',
    apply: 'build',
    transformIndexHtml(_html, { bundle, chunk: entry }) {
      if (!bundle || !entry) return;
      const known = withImports([entry.fileName], bundle);
      const later = [...withImports(entry.dynamicImports, bundle)].filter((chunk) => !known.has(chunk));
      const styles = new Set(later.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]));
      return [
        ...later.map(({ fileName }) => link(fileName, { rel: 'modulepreload' })),
        ...[...styles].map((fileName) => link(fileName, { rel: 'preload', as: 'style' })),
      ];
    },
  };
}

/** The chunks of these files, and all that they can't run without. */
function withImports(fileNames: readonly string[], bundle: Rollup.OutputBundle): Set<Rollup.OutputChunk> {
  const chunks = new Set<Rollup.OutputChunk>();
  const add = (fileName: string) => {
    const chunk = bundle[fileName];
    if (chunk?.type !== 'chunk' || chunks.has(chunk)) return;
    chunks.add(chunk);
    chunk.imports.forEach(add);
  };
  fileNames.forEach(add);
  return chunks;
}

const link = (fileName: string, kind: Record<string, string>): HtmlTagDescriptor => ({
  tag: 'link',
  attrs: { ...kind, crossorigin: true, href: `./${fileName}` },
  injectTo: 'head',
});
