import { resolve } from 'node:path';
import { once } from 'es-toolkit';
import { normalizePath } from 'vite';

type ModuleGraph = { getModuleInfo(id: string): { importedIds: readonly string[] } | null };

/** What the bundler calls a file or folder: with slashes on every system. */
const idOf = (...path: readonly string[]) => normalizePath(resolve(...path));

const CLIENT = idOf('www/scripts/ovra.app.bundle');

/** Its functions are small, and several parts use them: left to itself, the bundler would put one into a part that others then need. */
const CHAIN = idOf('packages/chain');

const isOfClient = (id: string) => id.startsWith(CLIENT) || id.startsWith(CHAIN);

/** The index of a library imports all that it has, and most of that is needed late. */
const isOfProject = (id: string) => !id.includes('/node_modules/');

/** What sets the language. Modules of the application translate texts while they load, so it goes first. */
const LANGUAGE = idOf('www/scripts/main.ts');

/** What comes with every start. */
const APPLICATION = idOf(CLIENT, 'startApp.tsx');

/** What most users see next. Each has a file of its own. */
const FIRST_PARTS = {
  live: idOf(CLIENT, 'pages/live/LivePage.tsx'),
  newcomer: idOf(CLIENT, 'pages/servers/add/ServerStartPage.tsx'),
  parts: idOf(CLIENT, 'parts.ts'),
};

/**
 * The few files that most of the application comes in. Left to itself, the bundler makes a file of each few modules that the
 * start, or some pages, share. A start takes longer with each file, and has to know the names of all that may follow.
 */
export const chunks = [
  // What each of the first two imports from elsewhere follows by itself, as far as it is used.
  { name: nameBy(LANGUAGE, {}, 'language', isOfProject), debugName: 'language', priority: 1 },
  { name: nameBy(APPLICATION, FIRST_PARTS, 'application', isOfClient), debugName: 'application' },
  // Lists above all. It comes after the first picture, with the tools of the live page.
  { name: 'pages', test: isOfClient, minShareCount: 3 },
];

/** Puts all that `root` imports into one file, with what several of the parts share, and the rest of each part into its own. */
function nameBy(
  root: string,
  parts: Readonly<Record<string, string>>,
  chunk: string,
  isCounted: (id: string) => boolean,
) {
  const roots = [root, ...Object.values(parts)];
  const sort = once((graph: ModuleGraph) => ({
    ofRoot: withImports(root, graph),
    ofParts: Object.entries(parts).map(([name, part]) => ({ name, modules: withImports(part, graph) })),
  }));
  return (id: string, graph: ModuleGraph): string | null => {
    if (roots.includes(id) || !isCounted(id)) return null;
    const { ofRoot, ofParts } = sort(graph);
    const [first, second] = ofParts.filter(({ modules }) => modules.has(id));
    return ofRoot.has(id) || second ? chunk : (first?.name ?? null);
  };
}

function withImports(id: string, graph: ModuleGraph, found = new Set<string>()): Set<string> {
  if (found.has(id)) return found;
  found.add(id);
  for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) withImports(imported, graph, found);
  return found;
}
