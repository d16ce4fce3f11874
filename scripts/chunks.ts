import { resolve } from 'node:path';

type ModuleGraph = { getModuleInfo(id: string): { importedIds: readonly string[] } | null };

const CLIENT = resolve('www/scripts/ovra.app.bundle');

const isOfClient = (id: string) => id.startsWith(CLIENT);

/**
 * The few files that most of the application comes in. Left to itself, the bundler makes a file of each few modules that the
 * start, or some pages, share. A start takes longer with each file, and has to know the names of all that may follow.
 * Modules of the application translate texts while they load, so the first group goes first.
 */
export const chunks = [
  { name: nameImportsOf(resolve('www/scripts/main.ts'), 'language', () => true), priority: 1 },
  // What the client imports from elsewhere follows by itself, as far as it is used.
  { name: nameImportsOf(resolve(CLIENT, 'startApp.tsx'), 'application', isOfClient) },
  { name: nameImportsOf(resolve(CLIENT, 'monitors/SiteMonitors.tsx'), 'site', isOfClient) },
  { name: nameImportsOf(resolve(CLIENT, 'pages/servers/add/ServerStartPage.tsx'), 'newcomer', isOfClient) },
  // Lists above all. It comes after the first picture, with the tools of the live page.
  { name: 'pages', test: isOfClient, minShareCount: 3 },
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
