/*
 * Checks what clients meet on the way to the web service: a proxy's login page, a redirect to
 * HTTPS, silence and a limited speed. The roads are set when the service starts, or later by
 * `setRoad`. Some tests use bare sockets, because they look at single bytes or speak TLS at a port
 * that also takes plain HTTP.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { connect as connectSecurely } from 'node:tls';
import { expect, test } from 'vitest';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';

const elsewhere = { Origin: 'http://page.example.test' };

/**
 * Without this header a browser keeps an answer from pages of other origins, so it stands for
 * whether they can read it.
 */
const isReadable = ({ headers }: { headers: Headers }) => headers.has('Access-Control-Allow-Origin');

test.each([
  { proxy: 'answers', reply: { status: 200, location: null } },
  { proxy: 'redirects', reply: { status: 302, location: 'video/' } },
] as const)('a proxy that $proxy lets nobody through without its cookie', async ({ proxy, reply }) => {
  const { service, ask, get } = await startService({ directory: 'video/', road: { proxy } });
  const path = 'version.web?output=json';
  // Redirects aren't followed, so that the proxy's own status and `Location` can be seen.
  const { status, headers } = await ask(path, { redirect: 'manual', headers: elsewhere });
  // The origin is cut off, which leaves `video/`, the directory of the web service. A reply
  // without `Location` gives null.
  const location = headers.get('Location')?.replace(new URL('/', service.url).href, '') ?? null;
  expect({ status, location }).toEqual(reply);
  expect((await ask(path)).body).toContain('Log in');
  expect([isReadable({ headers }), isReadable(await get('login', {}, elsewhere))]).toEqual([false, false]);

  const form = { method: 'POST', body: new URLSearchParams({ proxy: '' }), redirect: 'manual' } as const;
  // Only the part before the first semicolon is sent back as a cookie; the rest are its
  // attributes.
  const Cookie = (await ask('', form)).headers.get('Set-Cookie')?.split(';')[0] ?? '';
  const passed = await get('version', { output: 'json' }, { ...elsewhere, Cookie });
  expect([passed.body, isReadable(passed)]).toEqual([
    expect.objectContaining({ version: expect.any(String) }),
    true,
  ]);
});

test('other origins can only read what a proxy answers where the web service is open to all of them', async () => {
  const services = await Promise.all([startService(), startService({ anyOrigin: true })]);
  const replies = services.map(({ service, get }) => {
    // The answer is marked as the proxy's, so it is readable elsewhere only where `anyOrigin` is
    // set.
    service.answer('version.web', { status: 403, isFromProxy: true });
    return get('version', {}, elsewhere);
  });
  expect((await Promise.all(replies)).map(isReadable)).toEqual([false, true]);
});

test.each([301, 302] as const)('plain HTTP leads to HTTPS at the same port by %i', async (leadsToHttps) => {
  const { service, ask } = await startService({ road: { leadsToHttps } });
  const { status, headers } = await ask('version.web?output=json', { redirect: 'manual' });
  const secure = service.url.replace('http:', 'https:');
  expect([status, headers.get('Location')]).toEqual([leadsToHttps, `${secure}version.web?output=json`]);

  const { port } = new URL(secure);
  const socket = connectSecurely({ host: '127.0.0.1', port: Number(port), rejectUnauthorized: false });
  // `Connection: close` makes the server end the connection after its answer; otherwise `toArray`
  // would wait for more.
  socket.write('GET /version.web HTTP/1.1\r\nHost: here\r\nConnection: close\r\n\r\n');
  expect(`${await socket.toArray()}`).toContain('200 OK');
});

test.each([
  { protocol: 'plain HTTP', greeting: 'GET / HTTP/1.1\r\nHost: here\r\n\r\n' },
  { protocol: 'TLS', greeting: Buffer.from('1603010005010000010003', 'hex') },
])('a silent address takes connections, and says nothing to $protocol', async ({ greeting }) => {
  const { service, ask } = await startService();
  const silent = await service.openAddress('https');
  service.setRoad({ isSilent: true }, silent);
  const socket = connect(Number(new URL(silent).port), '127.0.0.1');
  await once(socket, 'connect');
  socket.write(greeting);
  // The other address still answers. Its round trip also gives the silent one time in which it
  // could have said something.
  expect((await ask('')).status).toBe(200);
  expect(socket.bytesRead).toBe(0);
  // A new road cuts what is open, so the socket ends and `toArray` can finish. It must be empty:
  // nothing was said before the end either.
  service.setRoad({}, silent);
  expect(await socket.toArray()).toEqual([]);
});

test('a slow road carries so much a second of everything together', async () => {
  // Kilobytes a second are the same as bytes a millisecond, so bytes divided by this give
  // milliseconds.
  const SPEED = 200;
  const { service, ask } = await startService({ recorders: ['testRoom'], road: { speed: SPEED } });
  service.answer('version.web', { body: Buffer.alloc(20_000) });
  const begunAt = performance.now();
  const stream = await openStream(service, 's=20&camera=1&format=h264');
  const [, , messages] = await Promise.all([
    ask('version.web'),
    ask('version.web', { method: 'POST', body: Buffer.alloc(20_000) }),
    stream.take(3),
  ]);
  // 20,000 bytes each for the answer to GET, the body of POST and the answer to POST. These alone
  // take 60,000 / 200 = 300 ms; the messages of the stream come on top.
  const bytes = 60_000 + messages.reduce((sum, { length }) => sum + length, 0);
  // 10 ms are allowed for, because the road doesn't wait for delays of 5 ms or less.
  expect(performance.now() - begunAt).toBeGreaterThan(bytes / SPEED - 10);
});
