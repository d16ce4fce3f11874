/*
 * Checks over HTTP what the service gives a browser: the host page, its parts, texts, notices and
 * plain files. `startPages` writes the small build in `built` to a temporary folder and points a
 * new service at the `web` folder in it, so tests share no state. Two files lie beside that folder
 * to show that no path leads out of it. The last test uses a development server as the web root
 * instead of a folder, and follows requests and a socket through the service to it.
 */
import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createServer, get } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { runInNewContext } from 'node:vm';
import { expect, onTestFinished, test } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import type { DemoOptions } from '../steering';
import { startService } from '../testing/startService';

const text = (key: string, value: string) => ({ key, value });

/**
 * Paths are relative to the temporary folder, of which only `web` is served. `webroot.txt` is
 * there because its path begins with the same letters as that folder, so comparing beginnings
 * without a separator would let it through. `fr_CA` has no text for `Camera`, which has to come
 * from `fr`.
 */
const built = {
  'web/advanced.html':
    '<input id="rkey" value="{{resourceKey}}"><div id="settings-default">{{settings}}</div><i>{{buildTime}}</i>',
  'web/advanced/main.js': 'start();',
  'web/partials/pageSystems.html': '<h1>Systems</h1>',
  'web/locale/fr/advanced.json': JSON.stringify({
    lang: 'fr',
    messages: [text('Email', 'E-mail'), text('Camera', 'Caméra')],
  }),
  'web/locale/fr_CA/advanced.json': JSON.stringify({ lang: 'fr_CA', messages: [text('Email', 'Courriel')] }),
  'web/licenses/index.json': JSON.stringify([{ path: 'licenses/lit.txt', libs: ['lit-html', 'lit'] }]),
  'web/licenses/lit.txt': 'Copyright <lit@example.test>',
  'secret.txt': 'secret',
  'webroot.txt': 'secret',
};

/** A demo web service that serves a small build. */
async function startPages(options: DemoOptions = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'pages-'));
  // Registered before anything is written, so the folder goes away even if writing fails.
  onTestFinished(() => rm(folder, { recursive: true }));
  for (const [path, content] of Object.entries(built)) {
    // Several files share a folder; with `recursive`, one that is already there is no error.
    await mkdir(dirname(join(folder, path)), { recursive: true });
    await writeFile(join(folder, path), content);
  }
  const started = await startService(options);
  started.service.setWebRoot(join(folder, 'web'));
  return started;
}

test.each([{ directory: undefined }, { directory: 'video/' }, { directory: 'site/a/' }])(
  'pages, files and operations answer under $directory, and nothing beside it',
  async ({ directory = '' }) => {
    const { service, ask } = await startPages({ directory });
    expect(new URL(service.url).pathname).toBe(`/${directory}`);
    const { bytes, headers } = await ask('advanced/main.js');
    expect([`${bytes}`, headers.get('Content-Type')]).toEqual(['start();', 'text/javascript; charset=utf-8']);
    expect((await ask('')).body).toContain('href="advanced.web"');
    expect((await ask('serverlist.web')).status).toBe(200);
    expect((await ask('advanced.web')).status).toBe(200);
    // A path that begins with a slash replaces the whole path of the service's address, its
    // directory included.
    const beside = new URL('/beside/serverlist.web', service.url);
    expect((await fetch(beside)).status).toBe(404);
    // Two requests ended in `serverlist.web`, but only the one under the directory is recorded as
    // a call of the operation.
    expect(service.requests('serverlist.web')).toHaveLength(1);
  },
);

test.each([
  { path: 'version.web', mayRead: true },
  { path: 'eventmonitoring.web/profiles/Day', mayRead: true },
  { path: 'advanced/main.js', mayRead: false },
  { path: '@fs/home/package.json?raw', mayRead: false },
])('a page of another origin may read $path: $mayRead', async ({ path, mayRead }) => {
  const { ask } = await startPages();
  const origin = 'http://page.example.test';
  // A browser may ask with OPTIONS before it sends the real request, so both answers have to
  // agree.
  for (const method of ['OPTIONS', 'GET']) {
    const { headers } = await ask(path, { method, headers: { Origin: origin } });
    expect(headers.get('Access-Control-Allow-Origin'), method).toBe(mayRead ? origin : null);
  }
});

/** Asks for a path as it stands: `fetch` would tidy it up first. */
const statusOf = (url: string, path: string) =>
  new Promise<number | undefined>((resolve, reject) => {
    const { hostname, port } = new URL(url);
    // The body is of no interest, but has to be read for the response to end; `resume` throws it
    // away.
    get({ hostname, port, path }, (response) => resolve(response.resume().statusCode)).on('error', reject);
  });

// The paths try dots and slashes both plain and encoded, a null character, a percent sign that
// can't be decoded, and a folder instead of a file. Of the partials, `../advanced` fails the
// pattern for names, `pageUnknown` passes it but has no file, and a missing name counts as empty,
// which the pattern refuses too.
test.each([
  '/../secret.txt',
  '/%2e%2e/secret.txt',
  '/..%2fsecret.txt',
  '/advanced/..%2F..%2Fwebroot.txt',
  '//etc/passwd',
  '/%2Fetc/passwd',
  '/%00',
  '/%',
  '/advanced',
  '/partial.web?file=../advanced',
  '/partial.web?file=pageUnknown',
  '/partial.web',
  '/resource.web?resource=unknown',
])('nothing is found at %s', async (path) => {
  const { service } = await startPages();
  expect(await statusOf(service.url, path)).toBe(404);
});

test('the host page has the key, the defaults and the time of the build filled in', async () => {
  const { service, ask, get } = await startPages();
  // The second name would close the attribute and open an element if it weren't escaped.
  service.setPageDefaults({ 'quickReplay.newTab': '1', '"><b>': '<i>' });
  const { body } = await ask('advanced.web');
  const { key } = (await get('resourceKey', { output: 'json' })).body as { key: string };
  const [, time] = `${body}`.match(/<i>(\d+)<\/i>/) ?? [];
  expect(body).toContain(`value="${key}"`);
  expect(body).toContain('<input name="quickReplay.newTab" value="1">');
  expect(body).toContain('<input name="&quot;&gt;&lt;b&gt;" value="&lt;i&gt;">');
  // The time is in milliseconds. `startPages` has only just written the file, so a minute leaves
  // room for a slow machine.
  expect(Math.abs(Date.now() - Number(time))).toBeLessThan(60_000);
});

test('without a build, the host page says what to run', async () => {
  const { service, ask } = await startPages();
  // This folder exists but isn't expected to hold an `advanced.html`, so reading the template
  // finds nothing.
  service.setWebRoot(tmpdir());
  expect(await ask('advanced.web')).toMatchObject({
    status: 404,
    body: expect.stringContaining('npm run build'),
  });
});

// In the first case there is no `de`, so `fr-CA` is next and finds `fr_CA`: `Email` is "Courriel"
// from the region, `Camera` is "Caméra" from `fr`. In the third, `en-GB` leads to the source
// language, which has no catalogue here, so there are no messages.
test.each([
  { wanted: 'de, fr-CA;q=0.9, en;q=0.8', lang: 'fr_CA', texts: ['Courriel', 'Caméra'] },
  { wanted: 'fr-FR,fr;q=0.9', lang: 'fr', texts: ['E-mail', 'Caméra'] },
  { wanted: 'en-GB,fr;q=0.9', lang: 'en_US', texts: [undefined, undefined] },
  { wanted: 'xx', lang: 'en_US', texts: [undefined, undefined] },
])('who reads $wanted gets the texts of $lang', async ({ wanted, lang, texts }) => {
  const { ask } = await startPages();
  const { body } = await ask('resource.web?resource=advanced', { headers: { 'Accept-Language': wanted } });
  type Page = { KZ: { own: boolean; localization?: { lang: string; messages: ReturnType<typeof text>[] } } };
  // The script runs with this object as both its global object and its `window`. `own` is set
  // beforehand to show that the script adds to an existing `KZ` and doesn't replace it.
  const page: Page = { KZ: { own: true } };
  runInNewContext(`${body}`, Object.assign(page, { window: page }));
  const { own, localization } = page.KZ;
  // Takes the first match, as the catalogue puts the texts of the region before those of the whole
  // language.
  const find = (wantedKey: string) => localization?.messages.find(({ key }) => key === wantedKey)?.value;
  expect([own, localization?.lang, find('Email'), find('Camera')]).toEqual([true, lang, ...texts]);
});

test('the notices name every library, and show its text as text', async () => {
  const { ask } = await startPages();
  const { body } = await ask('license.web');
  expect(body).toContain('lit-html, lit');
  expect(body).toContain('Copyright &lt;lit@example.test&gt;');
});

test('a development server gives the modules, and what it lacks is missing', async () => {
  const { service, ask } = await startPages({ directory: 'video/' });
  const asked: string[] = [];
  // Answers every path with the same body, so that status, type and headers show what the service
  // passes on, and `asked` shows what reached this server.
  const server = createServer(({ url = '', headers: { accept } }, response) => {
    asked.push(`${url} ${accept}`);
    const status = url.startsWith('/broken') ? 500 : 200;
    const type = url.startsWith('/scripts/') ? 'text/javascript' : 'text/html';
    response.writeHead(status, { 'Content-Type': type, ETag: '"1"' }).end('made');
  });
  // Sends back the address it was asked for, which tells the test below how the service passed the
  // socket on.
  new WebSocketServer({ server }).on('connection', (socket, { url }) => socket.send(`changed ${url}`));
  // Port 0 lets the system choose a free one, which can be read only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close());
  service.setWebRoot(`http://127.0.0.1:${(server.address() as AddressInfo).port}`);

  const made = await ask('scripts/main.ts?import&t=1;2', { headers: { Accept: 'text/css' } });
  expect([made.body, made.headers.get('Content-Type'), made.headers.get('ETag')]).toEqual([
    'made',
    'text/javascript',
    '"1"',
  ]);
  // The query arrives as it was written. Parsed and put together again, it would read
  // `import=&t=1%3B2`.
  expect(asked).toEqual(['/scripts/main.ts?import&t=1;2 text/css']);
  expect((await ask('broken.ts')).status).toBe(500);
  // The server would answer this with 200 and HTML, yet the browser gets a 404.
  expect((await ask('unknown.web')).status).toBe(404);
  // Modules name each other from the root of their server, wherever the page is.
  expect((await fetch(new URL('/scripts/main.ts', service.url))).status).toBe(200);
  // The server only ever answers "made", so this markup can't come from it.
  expect((await ask('advanced.web')).body).toContain('id="settings-default"');

  // Replacing the first `http` turns `http:` into `ws:`. The address ends in `/video/`, but the
  // server sees `/?token=1`: the directory is taken off on the way.
  const socket = new WebSocket(`${service.url.replace('http', 'ws')}?token=1`);
  onTestFinished(() => socket.terminate());
  const [message] = await once(socket, 'message');
  expect(`${message}`).toBe('changed /?token=1');
});
