/**
 * Which folder may import from which. `npm run check` makes Biome's rules from this, in `biome.floors.json`, and
 * `test/node/house.test.ts` tells when that is out of date.
 */
import { readdirSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const CLIENT = 'www/scripts/ovra.app.bundle';
export const BROWSER_CLIENT = 'www/scripts/advanced';

/** The folders of the mobile client, from the bottom. Above them lie the files of its root. */
export const FLOORS: readonly (readonly string[])[] = [
  ['types', 'host'],
  ['libs'],
  ['actions'],
  ['stores'],
  ['utils'],
  ['common', 'modals'],
  [
    'contextmenu',
    'dialogs',
    'footer',
    'fullscreen',
    'header',
    'inactivity',
    'inappnotification',
    'lists',
    'overlays',
    'panels',
    'timeline',
  ],
  ['pages', 'navigationdrawer', 'monitors'],
];

const WIDGETS_USE = ['core', 'state', 'kit', 'systems', 'items'];

/** The folders of the browser client, and those that each may use besides itself. */
export const USES: Readonly<Record<string, readonly string[]>> = {
  core: [],
  state: ['core'],
  kit: ['core'],
  systems: ['core', 'state', 'kit'],
  items: ['core', 'state', 'kit', 'systems'],
  address: WIDGETS_USE,
  administration: WIDGETS_USE,
  kitPage: WIDGETS_USE,
  panels: WIDGETS_USE,
  search: WIDGETS_USE,
  shell: WIDGETS_USE,
  sidebars: WIDGETS_USE,
};

/** The modules that lie in a client's folder itself, by the names under which they are imported. */
export const modulesIn = (client: string): string[] =>
  readdirSync(client)
    .filter((name) => /\.tsx?$/.test(name) && !/\.(test|d)\.tsx?$/.test(name))
    .map((name) => name.replace(/\.tsx?$/, ''));

const inside = (folder: string) => `**/${folder}/**`;

/** What finds things by a text in a plain record, which has something for "toString" as well. */
const paths = {
  'es-toolkit': {
    importNames: ['countBy', 'groupBy', 'keyBy'],
    message: 'Ids and names may be "constructor" or "toString": take `groupBy` of `api-v2/util`, or a map.',
  },
};

const refuse = (files: readonly string[], ...patterns: { group: readonly string[]; message: string }[]) => ({
  includes: [...files, '!**/*.test.*'],
  linter: {
    rules: { style: { noRestrictedImports: { level: 'error', options: { paths, patterns } } } },
  },
});

const refuseClient = (client: string) => ({
  group: [inside(client)],
  message: 'The two clients know nothing of each other.',
});

/** What Biome is told. */
export function writeRules(): string {
  const root = modulesIn(CLIENT).map((name) => `**/${name}`);
  const floors = FLOORS.map((folders, floor) => {
    const above = FLOORS.slice(floor + 1).flat();
    const group = [...above.map(inside), ...root, '!**/types/*', '!./**']; // a record may bear the name of a module
    return refuse(
      folders.map((folder) => `**/ovra.app.bundle/${folder}/**`),
      { group, message: 'Imports run downwards: see `FLOORS` in scripts/floors.ts.' },
      refuseClient('advanced'),
    );
  });
  const start = modulesIn(BROWSER_CLIENT).map((name) => `**/${name}`);
  const widgets = Object.entries(USES).map(([folder, used]) => {
    const others = Object.keys(USES).filter((other) => other !== folder && !used.includes(other));
    const group = [...others.map(inside), ...start, '!**/api-v2/**', '!./**'];
    return refuse(
      [`**/scripts/advanced/${folder}/**`],
      {
        group,
        message: 'Imports run downwards, and widgets talk by messages: see `USES` in scripts/floors.ts.',
      },
      refuseClient('ovra.app.bundle'),
    );
  });
  const overrides = [
    ...floors,
    refuse(['**/ovra.app.bundle/*'], refuseClient('advanced')),
    ...widgets,
    refuse(['**/scripts/advanced/*'], refuseClient('ovra.app.bundle')),
  ];
  return `{\n"overrides": [\n${overrides.map((override) => JSON.stringify(override)).join(',\n')}\n]\n}\n`;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) writeFileSync('biome.floors.json', writeRules());
