import type { Plugin, Rollup } from 'vite';

/**
 * The start page imports the application only once the language is set. With this the built page asks for all that
 * it will import at once, so that no request waits for another. It asks ahead of its first script: under a content
 * security policy, a browser reads no further until that one has run.
 */
export function preloadApplication(): Plugin {
  return {
    name: 'preload-application',
    apply: 'build',
    transformIndexHtml(html, { bundle, chunk: entry }) {
      if (!bundle || !entry?.dynamicImports.length) return;
      const chunks = [...withImports([entry.fileName, ...entry.dynamicImports], bundle)];
      const styles = new Set(chunks.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]));
      const links = [
        ...chunks.map(({ fileName }) => link(fileName, 'rel="modulepreload"')),
        ...[...styles].map((fileName) => link(fileName, 'rel="preload" as="style"')),
      ];
      return html.replace('<script', [...links, '<script'].join('\n    '));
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

const link = (fileName: string, kind: string) => `<link ${kind} crossorigin href="./${fileName}">`;
