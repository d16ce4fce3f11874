import { readFile } from 'node:fs/promises';
import type { Plugin, Rollup } from 'vite';

/**
 * Notes the folders of the packages whose code a build has put into its scripts and style sheets. Every build that
 * writes into `dist/` needs it, with the same set.
 */
export function noteLibraries(libraries: Set<string>): Plugin {
  /** What style sheets import becomes a part of them and is no module: the files, by the sheet that names them. */
  const imports = new Map<string, readonly string[]>();
  return {
    name: 'note-libraries',
    apply: 'build',
    enforce: 'pre', // the style sheets as they were written
    async transform(code, id) {
      if (isStyleSheet(id)) imports.set(id, await listImports(this, code, id));
    },
    generateBundle(_, bundle) {
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk') continue;
        for (const [id, { renderedLength }] of Object.entries(chunk.modules)) {
          if (renderedLength === 0 && !isStyleSheet(id)) continue; // nothing of it is used
          for (const file of [id, ...(imports.get(id) ?? [])]) {
            const [folder] = file.match(/^.*\/node_modules\/(@[^/]+\/)?[^/]+(?=\/)/) ?? [];
            if (folder) libraries.add(folder.replace('\0', ''));
          }
        }
      }
    },
  };
}

const isStyleSheet = (id: string) => /\.css($|\?)/.test(id);

async function listImports(context: Rollup.PluginContext, code: string, id: string): Promise<string[]> {
  const files: string[] = [];
  for (const [, path = ''] of code.matchAll(/@import\s+(?:url\()?\s*["']?([^"')\s;]+)/g)) {
    const file = await context.resolve(path, id);
    if (!file || file.external) continue;
    files.push(file.id, ...(await listImports(context, await readFile(file.id, 'utf8'), file.id)));
  }
  return files;
}
