/*
 * Builds the site once in production mode, serves the result, and looks at it in a real Chromium,
 * mostly at what a page does before the application runs or in its place. beforeAll sets the
 * folder, the address and the browser that the tests share, and each test that needs a page gets
 * its own from newPage. Init scripts break the browser ahead of the page's own scripts, and routes
 * hold back a script or answer for a web service. One test opens no page and reads the built files
 * as text.
 */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { build, preview } from 'vite';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { startService } from '../../demo/testing/startService';
import { findChromium } from '../../scripts/chromium.mjs';
import { pages } from '../../www/scripts/api-v2/head/pages';

/**
 * Also serves as a message key in the faked answers below: the page shows the value that stands
 * under this text.
 */
const NO_STORAGE = 'Unfortunately this application requires local storage.';
const NO_SUPPORT = 'Unfortunately this application does not support your browser.';

let outDir: string;
let address: string;
let browser: Browser;

// Only the built pages show whether the scripts are delivered, and run in their order under the policy.
beforeAll(async () => {
  // Has to come before the build: Vitest sets NODE_ENV to "test", and Vite keeps a value that is
  // already there.
  vi.stubEnv('NODE_ENV', 'production');
  outDir = await mkdtemp(join(tmpdir(), 'start-pages-'));
  // These options are merged over vite.config.ts, so plugins and input pages are those of the
  // normal build, while its usual output folder stays untouched.
  await build({ logLevel: 'error', build: { outDir, sourcemap: false } });
  // Port 0 lets the system pick a free port, so the address is known only once the server listens.
  const server = await preview({
    logLevel: 'error',
    build: { outDir },
    preview: { host: '127.0.0.1', port: 0 },
  });
  address = server.resolvedUrls?.local[0] ?? '';
  browser = await chromium.launch({ executablePath: findChromium() });
  // Vitest runs a function that beforeAll returns once the tests of the file are done.
  return () => Promise.all([browser.close(), server.close(), rm(outDir, { recursive: true })]);
}, 120_000);

/**
 * Works only inside a running test, because of onTestFinished. Each page has a browser context of
 * its own, so storage and routes don't carry over to the next test.
 */
async function newPage(): Promise<Page> {
  const page = await browser.newPage();
  onTestFinished(() => page.close());
  return page;
}

/**
 * Blank lines between blocks are swallowed: "A\n\nB" gives ["A", "B"].
 */
const readLines = async (page: Page) => (await page.locator('main').innerText()).split(/\n+/);

// The first case lacks both storage and canvas and expects the storage message, so that check has
// to win.
test.each([
  {
    lacks: 'storage and canvas',
    damage: 'Storage.prototype.setItem = () => { throw new Error() }; delete window.CanvasRenderingContext2D',
    message: NO_STORAGE,
  },
  { lacks: 'canvas', damage: 'delete window.CanvasRenderingContext2D', message: NO_SUPPORT },
  { lacks: 'typed arrays', damage: 'delete window.Int16Array', message: NO_SUPPORT },
  { lacks: 'the newer list methods', damage: 'delete Array.prototype.toSorted', message: NO_SUPPORT },
])(
  'a web view without $lacks is told why, and nothing of the application runs',
  async ({ damage, message }) => {
    const page = await newPage();
    // Init scripts run in every document of the page, hence the condition: a page that the start
    // page leads to stays undamaged. An assignment to either global would leave its name in
    // window.name.
    await page.addInitScript(`if (location.pathname === '/') {
    ${damage};
    for (const global of ['handleOpenURL', 'KZ']) {
      Object.defineProperty(window, global, { set() { window.name += global } });
    }
  }`);
    await page.goto(address, { waitUntil: 'commit' });
    await page.getByText(message).waitFor();
    expect(await page.evaluate('window.name')).toBe(''); // the one thing that outlives a page without storage
  },
);

test('the application starts in a web view whose storage is full', async () => {
  const page = await newPage();
  // Unlike the first case of the table above, storage already holds an entry here, and the error
  // is the one browsers throw when the quota is used up.
  await page.addInitScript(`localStorage.settings = '{}';
    Storage.prototype.setItem = () => { throw new DOMException('', 'QuotaExceededError') }`);
  await page.goto(address, { waitUntil: 'commit' });
  await page.locator('#ovra-app > *').first().waitFor();
});

test('the start page asks for the whole application at once, and keeps what is opened meanwhile', async () => {
  const page = await newPage();
  const refusals: string[] = [];
  page.on('console', (line) => line.text().includes('Content Security Policy') && refusals.push(line.text()));
  // Listens before the page is opened, or the request could be missed. It is awaited while the
  // main script is still held back, so that script can't be what caused it.
  const held = page.waitForRequest(/startApp.*\.js/);
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    // The executor runs at once, so release is the real resolve function before anything calls it.
    release = resolve;
  });
  await page.route(/assets\/main.*\.js/, (route) => released.then(() => route.continue()));
  await page.goto(`${address}?phone`, { waitUntil: 'commit' });
  await held;
  await page.locator('#ovra-app').waitFor();

  // Nothing of the main script has run yet, so these calls meet only what the start page itself
  // defines. Addresses and contents wait in separate queues, each in the order of the calls.
  const queues =
    await page.evaluate(`handleOpenURL('vura:a'); handleOpenContent('e30='); handleOpenURL('vura:b');
    JSON.stringify([unprocessedUrls, unprocessedContents])`);
  expect(queues).toBe('[["vura:a","vura:b"],["e30="]]');
  release();
  await page.locator('#ovra-app > *').first().waitFor();
  expect(await page.evaluate('[localStorage.check, window.phoneShell]')).toEqual([undefined, undefined]);
  expect(refusals).toEqual([]);
});

test('the compatibility page speaks the language of the web service, and leads there', async () => {
  const page = await newPage();
  const messages = [
    { key: 'Browser Error', value: 'Browserfehler' },
    { key: NO_STORAGE, value: '<b>Kein Speicher</b>' },
  ];
  await page.route('**/resource.web?resource=mobile&output=json', (route) =>
    route.fulfill({ json: { lang: 'de', messages } }),
  );
  await page.goto(`${address}compatibilityError.html?err=1`);
  await expect.poll(() => page.title()).toBe('Browserfehler');
  // The markup in the translation shows up as plain text, and EXIT, for which the answer has no
  // message, stands as its own key.
  expect(await readLines(page)).toEqual(['Browserfehler', '<b>Kein Speicher</b>', 'EXIT']);
  await page.getByRole('button').click();
  await page.waitForURL(address);
});

test('an old browser at the browser client is told so in its language, and led to the front page of the web service', async () => {
  const { service: demo } = await startService({ directory: 'video/' });
  demo.setWebRoot(outDir);
  const page = await newPage();
  // Only addresses that end in .web lose the method, so it is there on a page with another ending.
  await page.addInitScript("if (location.pathname.endsWith('.web')) delete Array.prototype.toSorted");
  await page.route(`${demo.url}resource.web?resource=mobile&output=json`, (route) =>
    route.fulfill({
      json: { lang: 'de', messages: [{ key: NO_SUPPORT, value: 'Ihr Browser ist zu alt.' }] },
    }),
  );
  await page.goto(`${demo.url}${pages.advanced}`, { waitUntil: 'commit' });
  await page.getByText('Ihr Browser ist zu alt.').waitFor();
  await page.getByRole('button').click();
  await page.waitForURL(demo.url);
});

// The first error parameter counts. Decoding goes as with decodeURI: %20 becomes a space, while +
// and %26 stay. Text that can't be decoded, such as "100%", is shown as it is.
test.each([
  { query: '', shown: [] },
  { query: '?error', shown: [] },
  { query: '?a=1&error=No%20disk+%26&error=second', shown: ['No disk+%26'] },
  { query: '?error=%3Cimg%20src%3E', shown: ['<img src>'] },
  { query: '?error=100%', shown: ['100%'] },
])('the error page with "$query" adds $shown to its message', async ({ query, shown }) => {
  const page = await newPage();
  await page.goto(`${address}error.html${query}`);
  await page.getByRole('heading').waitFor();
  expect(await readLines(page)).toEqual(['An error occurred, please contact technical support.', ...shown]);
});

test('what runs in an old web view uses nothing that it could not parse', async () => {
  const read = (path: string) => readFile(join(outDir, path), 'utf8');
  const files = await readdir(join(outDir, 'scripts/startPages'));
  const scripts = await Promise.all(files.map((file) => read(`scripts/startPages/${file}`)));
  const pagesWithCheck = await Promise.all(['index.html', 'advanced.html'].map(read));
  // The check has to stand in one line, since the dot doesn't match a line break. Where none is
  // found, the arrow put in its place makes the expectation below fail.
  for (const page of pagesWithCheck) scripts.push(page.match(/(?<=<script>)if.*(?=<\/script>)/)?.[0] ?? '=>');
  for (const script of scripts) {
    // Comments go first, since a word like "class" in one would count as syntax. The blank after
    // the slashes spares addresses inside strings.
    const code = script.replace(/\/\/ .*|\/\*.*\*\//g, '');
    expect(code).not.toMatch(/=>|`|\?[.?]|\.\.\.|,\s*\)|catch {|\b(let|const|class|async)\b/);
  }
});

test('a host page finds the whole client library in one script', async () => {
  const page = await newPage();
  // No address is opened before: the library has to work in an empty page, from this one file.
  await page.addScriptTag({ path: join(outDir, 'scripts/kzweb2.js') });
  expect(await page.evaluate("new KZWEB2.Service('https://gate.example').url()")).toBe(
    'https://gate.example/',
  );
});
