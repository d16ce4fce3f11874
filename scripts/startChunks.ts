import { resolve } from 'node:path';

type ModuleGraph = { getModuleInfo(id: string): { importedIds: readonly string[] } | null };

const CLIENT = resolve('www/scripts/ovra.app.bundle');

/**
 * The files of which every start consists: what sets the language, and then the application. Left to itself, the bundler
 * makes a file of each few modules that the start shares with some page, and a cold start takes longer with each file.
 * The first group goes first, since modules of the application translate texts while they load.
 */
export const startChunks = [
  { name: nameImportsOf(resolve('www/scripts/main.ts'), 'language', () => true), priority: 1 },
  // What the client imports from elsewhere follows by itself, as far as it is used.
  { name: nameImportsOf(resolve(CLIENT, 'startApp.tsx'), 'application', (id) => id.startsWith(CLIENT)) },
];

function nameImportsOf(root: string, chunk: string, isCounted: (id: string) => boolean) {
  let modules: ReadonlySet<string> | undefined;
  return (id: string, graph: ModuleGraph): string | null => {
    modules ??= withImports(root, graph);
    return id !== root && modules.has(id) && isCounted(id) ? chunk : null;
  };
}

function withImports(id: string, graph: ModuleGraph, found = new Set<string>()): Set<string> {
  if (found.has(id)) return found;
  found.add(id);
  for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) withImports(imported, graph, found);
  return found;
}
