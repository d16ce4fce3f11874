/*
 * Builds small throwaway pages with Vite and compares the files that end up in `dist/licenses`,
 * then asks a development server for the same addresses. In the builds, `noteLibraries` fills a
 * set while the bundle is generated and `writeLicenses` reads it once the bundle is written, so
 * both plugins must be given the same set. The server test makes no page of its own: it depends on
 * the repository's `www` folder, lock file and installed packages.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { build, createServer } from 'vite';
import { expect, onTestFinished, test } from 'vitest';
import type { Entry, Manifest } from './collectLicenses';
import { serveLicenses, writeLicenses } from './licenses';
import { noteLibraries } from './noteLibraries';

/** Builds a page from these files, and gives what lies in `licenses/` beside it. */
async function buildPage(files: Record<string, string>, manifest: Manifest = {}) {
  const root = mkdtempSync(join(tmpdir(), 'licenses-'));
  // Registered before anything is written, so the folder also goes when the build rejects, as the
  // failing cases below expect.
  onTestFinished(() => rmSync(root, { recursive: true }));
  for (const [path, text] of Object.entries({
    'index.html': '<script type="module" src="./main.js"></script>',
    ...files,
  })) {
    mkdirSync(dirname(join(root, path)), { recursive: true });
    writeFileSync(join(root, path), text);
  }
  const libraries = new Set<string>();
  // The given manifest takes the place of the default ones, which name libraries that these pages
  // don't bundle.
  const plugins = [noteLibraries(libraries), writeLicenses(libraries, [manifest])];
  await build({ root, configFile: false, logLevel: 'silent', plugins });
  const folder = join(root, 'dist/licenses');
  return Object.fromEntries(
    readdirSync(folder).map((file) => [file, readFileSync(join(folder, file), 'utf8')]),
  );
}

/** The files of an installed package whose module `index.js` logs the package's name. */
function library(name: string, files: Record<string, string>, description: object = {}) {
  // With these `sideEffects`, a script that is imported but never called drops out of the bundle,
  // while an imported style sheet stays.
  const main = { name, main: 'index.js', type: 'module', sideEffects: ['*.css'], ...description };
  const own = {
    'package.json': JSON.stringify(main),
    'index.js': `export default () => console.log('${name}')`,
    ...files,
  };
  return Object.fromEntries(
    Object.entries(own).map(([file, text]) => [`node_modules/${name}/${file}`, text]),
  );
}

test('the list has every library of which something is bundled, each with its own text', async () => {
  const { 'index.json': index = '', ...texts } = await buildPage(
    {
      ...library('@team/two', { LICENSE: 'Be kind.\r\n' }),
      ...library('one', { 'license.md': 'Be kind.\n', 'license.js': 'code' }),
      ...library('noted', { LICENSE: 'Be fair.\n', 'NOTICE.txt': 'Parts are from elsewhere.\n' }),
      ...library('silent', {}, { license: 'MIT', author: 'Ada $& Co. <ada@silent.example>' }),
      ...library('unused', { LICENSE: 'Never shown.' }),
      ...library('styled', { 'main.css': '.styled { color: red }', LICENSE: 'Be colourful.' }),
      ...library('nested', { 'main.css': '@import "deep/main.css";', LICENSE: 'Be nested.' }),
      ...library('deep', { 'main.css': '.deep { color: red }', LICENSE: 'Be deep.' }),
      'own.css': '@import url("nested/main.css"); .own { color: red }',
      'late.js': "import noted from 'noted'; noted();",
      'main.js': `
        import two from '@team/two'; import one from 'one'; import silent from 'silent'; import unused from 'unused';
        import 'styled/main.css'; import './own.css';
        two(); one(); silent(); import('./late.js');`,
    },
    { one: 'licenses/elsewhere.txt' },
  );

  expect(JSON.parse(index)).toEqual([
    { path: 'licenses/team-two-LICENSE.txt', libs: ['@team/two', 'one'] },
    ...['deep', 'nested', 'noted', 'silent', 'styled'].map((name) => ({
      path: `licenses/${name}-LICENSE.txt`,
      libs: [name],
    })),
  ]);
  expect(texts).toEqual({
    'elsewhere.txt': 'Be kind.\n',
    'team-two-LICENSE.txt': 'Be kind.\n',
    'deep-LICENSE.txt': 'Be deep.\n',
    'nested-LICENSE.txt': 'Be nested.\n',
    'noted-LICENSE.txt': 'Be fair.\n\nParts are from elsewhere.\n',
    'silent-LICENSE.txt': expect.stringContaining(
      'Copyright (c) Ada $& Co. <ada@silent.example>\n\nPermission',
    ),
    'styled-LICENSE.txt': 'Be colourful.\n',
  });
});

/**
 * The call matters: with the import alone, nothing of the library would be rendered, and it
 * wouldn't be noted.
 */
const use = (name: string) => ({ 'main.js': `import run from '${name}'; run();` });

test.each([
  {
    what: 'a library without a text',
    files: { ...library('secretive', {}, { license: 'ISC' }), ...use('secretive') },
    reason: 'The library secretive is bundled, but has no licence text.',
  },
  {
    what: 'a manifest that names a library which is not bundled',
    files: { ...library('one', { LICENSE: 'Be kind.' }), ...use('one') },
    manifest: { gone: 'licenses/gone-LICENSE.txt' },
    reason: "A manifest names the library gone, which isn't bundled.",
  },
])('$what fails the build', async ({ files, manifest, reason }) => {
  // The error is thrown in `writeBundle`, which makes `build` itself reject.
  await expect(buildPage(files, manifest)).rejects.toThrow(reason);
});

test('the development server answers the same addresses', async () => {
  // Port 0 lets the system choose a free one. `root` is relative to the working directory, as is
  // the lock file that the plugin reads, so the test has to run from the top of the repository.
  const server = await createServer({
    root: 'www',
    configFile: false,
    logLevel: 'silent',
    optimizeDeps: { noDiscovery: true },
    server: { host: '127.0.0.1', port: 0 },
    plugins: [serveLicenses()],
  });
  onTestFinished(() => server.close());
  await server.listen();
  // The address is read at each call, as `resolvedUrls` is null until the server listens.
  const ask = (path: string) => fetch(`${server.resolvedUrls?.local[0]}licenses/${path}`);

  const entries: Entry[] = JSON.parse(await (await ask('index.json')).text());
  const libraries = entries.flatMap(({ libs }) => libs);
  expect(libraries).toContain('react-dom');
  // The lock file marks it as `dev`, and `listInstalled` leaves such packages out.
  expect(libraries).not.toContain('vitest');
  expect(await (await ask('lit-html-LICENSE.txt')).text()).toContain('Google');
  expect((await ask('gone-LICENSE.txt')).status).toBe(404);
  // `fetch` resolves the `..`, so the path starts with `/scripts/`. It still has a folder
  // `licenses` further on, which the plugin must leave to Vite: it answers only where the path
  // begins with that folder.
  const page = await ask('../scripts/ovra.app.bundle/pages/licenses/LicensesPage.tsx');
  expect(page.status).toBe(200);
});
