/*
 * Checks where folders, stores and modules of the clients lie and which imports Biome lets pass
 * between them. The lint tests each build a list of sample imports marked with the verdict they
 * expect, and findRefused puts the whole list before the real linter in a throwaway project. The
 * other tests read the sources as text or load them. Relative paths such as `biome.json` tie the
 * tests to the repository root as working directory.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, relative, resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { BROWSER_CLIENT, CLIENT, FLOORS, modulesIn, USES, writeRules } from '../../scripts/floors';

const isSource = (file: string) => /(?<!\.test)\.tsx?$/.test(file);
const foldersOf = (client: string) =>
  readdirSync(client, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name)
    .sort();

type Import = { from: string; to: string };

/** Writes the imports into a project that has nothing else, and gives those that Biome refuses. */
function findRefused(imports: readonly Import[]): Import[] {
  const project = mkdtempSync(join(tmpdir(), 'house-'));
  onTestFinished(() => rmSync(project, { recursive: true }));
  for (const config of ['biome.json', 'biome.floors.json']) cpSync(config, join(project, config));
  for (const [index, { from, to }] of imports.entries()) {
    const file = join(project, from, `probe${index}.ts`);
    mkdirSync(dirname(file), { recursive: true });
    // The imported files do not exist in the project, as the verdict hangs on the path alone. From
    // `www/scripts/embedding/hostCustomizations`, `www/scripts/api-v2/head/paths` becomes
    // `../../api-v2/head/paths`. Backslashes, as Windows gives them, would make no import path.
    writeFileSync(file, `import '${relative(from, to).replaceAll('\\', '/')}';\n`);
  }
  // The filter below needs the rule and the file name on one line, which this reporter gives. A
  // cap on the diagnostics would let refusals go missing.
  const switches = '--vcs-enabled=false --max-diagnostics=none --reporter=github';
  const { stdout } = spawnSync(
    process.execPath,
    [resolve('node_modules/@biomejs/biome/bin/biome'), 'lint', ...switches.split(' ')],
    { cwd: project, encoding: 'utf8' },
  );
  const refusals = stdout.split('\n').filter((line) => line.includes('noRestrictedImports'));
  // With `.ts` behind the number, `probe1` does not match `probe10` as well. The given objects
  // come back in their order, marks included, so a test can compare them with a filtered copy of
  // its own list.
  return imports.filter((_, index) => refusals.some((line) => line.includes(`probe${index}.ts`)));
}

test('every folder of the clients has its place, and Biome knows it', () => {
  expect(FLOORS.flat().sort()).toEqual(foldersOf(CLIENT));
  expect(Object.keys(USES).sort()).toEqual(foldersOf(BROWSER_CLIENT));
  expect(readFileSync('biome.floors.json', 'utf8'), 'Run "npm run check".').toBe(writeRules());
});

test('Biome refuses every import that runs upwards, and no other', () => {
  // What modulesIn gives comes last, at index `FLOORS.length`. With three floors that is 3, above
  // floors 0 to 2, so importing it counts as upwards from every folder. Folders on the same floor
  // may import each other.
  const targets = [...FLOORS.map((folders) => folders.map((folder) => `${folder}/thing`)), modulesIn(CLIENT)];
  const imports = FLOORS.flatMap((folders, floor) =>
    folders.flatMap((folder) =>
      targets.flatMap((files, targetFloor) =>
        files.map((file) => ({
          from: `${CLIENT}/${folder}/room`,
          to: `${CLIENT}/${file}`,
          isUpwards: targetFloor > floor,
        })),
      ),
    ),
  );
  for (const from of ['www/scripts/api-v2', 'packages/logger', 'packages/renderer/engines']) {
    imports.push({ from, to: `${CLIENT}/types/thing`, isUpwards: true });
  }
  // The renderer's own page is no part of the package, and plays the application's candidates.
  imports.push({ from: 'packages/renderer/page', to: `${CLIENT}/libs/thing`, isUpwards: false });

  expect(findRefused(imports)).toEqual(imports.filter(({ isUpwards }) => isUpwards));
});

test('the widgets of the browser client know each other by messages alone, and the two clients not at all', () => {
  // A folder may import from itself and from what USES lists for it. `wireUp` joins the targets
  // without `/thing`, being a module and not a folder.
  const imports = Object.entries(USES).flatMap(([folder, used]) => [
    ...[...Object.keys(USES), 'wireUp'].map((target) => ({
      from: `${BROWSER_CLIENT}/${folder}/room`,
      to: `${BROWSER_CLIENT}/${target}${target === 'wireUp' ? '' : '/thing'}`,
      isRefused: target !== folder && !used.includes(target),
    })),
    { from: `${BROWSER_CLIENT}/${folder}`, to: 'www/scripts/api-v2/search/thing', isRefused: false },
    { from: `${BROWSER_CLIENT}/${folder}`, to: `${CLIENT}/types/thing`, isRefused: true },
  ]);
  imports.push({ from: BROWSER_CLIENT, to: `${CLIENT}/types/thing`, isRefused: true });
  for (const from of [CLIENT, `${CLIENT}/pages/live`]) {
    imports.push({ from, to: `${BROWSER_CLIENT}/core/thing`, isRefused: true });
  }

  expect(findRefused(imports)).toEqual(imports.filter(({ isRefused }) => isRefused));
});

test('the older client library takes the names of the wire, and nothing else', () => {
  const imports = [
    { to: 'www/scripts/api-v2/head/paths', isRefused: false },
    { to: 'www/scripts/embedding/kzweb/thing', isRefused: false },
    { to: 'www/scripts/api-v2/request/thing', isRefused: true },
    { to: `${BROWSER_CLIENT}/core/thing`, isRefused: true },
    { to: `${CLIENT}/types/thing`, isRefused: true },
  ].map((entry) => ({ from: 'www/scripts/embedding/hostCustomizations', ...entry }));
  expect(findRefused(imports)).toEqual(imports.filter(({ isRefused }) => isRefused));
});

test('every store lies where the start looks for it', () => {
  const makers = readdirSync(CLIENT, { recursive: true, encoding: 'utf8' })
    .filter(isSource)
    .filter((file) => /(\.createStore|createDocumentStore)\(/.test(readFileSync(join(CLIENT, file), 'utf8')));

  // `\b` lets either path separator follow: `stores/LiveStore.ts` passes, `pages/LiveStore.ts` is
  // reported by name.
  expect(makers.filter((file) => !/^stores\b.*Store\.ts$/.test(file))).toEqual([]);
});

test('every store that outlives a run is written and read', () => {
  const listed = readFileSync(join(CLIENT, 'utils/storage/StorageKeys.ts'), 'utf8');
  const stores = readdirSync(join(CLIENT, 'stores'))
    .filter(isSource)
    .filter((file) =>
      readFileSync(join(CLIENT, 'stores', file), 'utf8').includes('extends PersistedStoreModel'),
    )
    .map((file) => file.replace('.ts', ''));

  // The comma closes the name, so that `entry(ViewStoreOld,` does not count for `ViewStore`. File
  // and class have to share their name for this.
  expect(stores.filter((store) => !listed.includes(`entry(${store},`))).toEqual([]);
});

// Pages without the application's globals use them too, such as that of the renderer.
test('the records of the mobile client need no global while they load', async () => {
  const files = readdirSync(join(CLIENT, 'types')).filter(isSource);
  await Promise.all(files.map((file) => import(resolve(CLIENT, 'types', file))));
});
