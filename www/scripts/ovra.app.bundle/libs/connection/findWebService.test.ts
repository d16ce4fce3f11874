/*
 * Runs findWebService in a browser against demo web services and checks which outcome it settles
 * on. A search gets places in order of preference and, where identity matters, a `known` one to
 * compare with. The demos are made silent, put behind a log-in, given addresses or redirected in
 * between. Recorders are weighed before the addresses that a web service names, so the tests vary
 * these two apart from each other.
 */
import { expect, test } from 'vitest';
import type { Answer, DemoOptions } from '../../../../../demo/steering';
import { acceptAnyCertificate } from '../../../../../test/browser/acceptAnyCertificate';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { startDemo } from '../../../../../test/browser/demo';
import { watchLog } from '../../../../../test/browser/watchLog';
import * as KZWEB2 from '../../../api-v2';
import { getRecorders } from '../../../api-v2/server/listedRecorders';
import { AddressType } from '../../types/AddressType';
import { findWebService } from './findWebService';

const { urls } = KZWEB2;
/**
 * Several addresses in one call form a single place, where an earlier one is preferred. Separate
 * calls make places that compete, and the first right answer wins.
 */
const place = (...addresses: string[]) =>
  addresses.map((address) => ({ address, type: AddressType.external }));
const start = (options: DemoOptions = {}) => startDemo({ anyOrigin: true, ...options });

/** One's own web service, and another one that has a recorder of the same id. */
async function startBoth(options?: DemoOptions) {
  const [own, stranger] = [
    await start({ recorders: ['depot'], ...options }),
    await start({ recorders: ['northGate'] }),
  ];
  // Read without a log-in, as `recognise` does it, so that serials are compared with serials from
  // the same source. `waysIn` stays empty, which leaves the recorders alone to decide until a test
  // adds an address.
  const [servers = []] = await resultsOf<[KZWEB2.Server[]]>((callback) =>
    new KZWEB2.Service(own.url).getServers(callback),
  );
  return { own, stranger, known: { recorders: getRecorders(servers), waysIn: [] } };
}

// The first search asks the stranger nothing only if version and recorders of `own` both arrive
// within the head start of 300 ms. In the second, both other places are asked at once after that
// time: the stranger fails as foreign, and the second address of `own` wins.
test('the address in use is asked alone as long as it answers, and all others soon after a silence', async () => {
  const { own, stranger, known } = await startBoth();
  const elsewhere = await own.openAddress();
  const search = { first: place(own.url), others: [place(stranger.url), place(elsewhere)], known };
  expect(await findWebService(search)).toMatchObject({ state: 'found', address: own.url });
  expect(await stranger.requests()).toEqual([]);

  await own.setRoad({ isSilent: true });
  expect(await findWebService(search)).toMatchObject({ state: 'found', address: elsewhere });
});

test('a stranger at the address in use is left alone, and told from a web service that is silent about itself', async () => {
  const { own, stranger, known } = await startBoth();
  const search = { first: place(stranger.url), others: [place(own.url)], known };
  expect(await findWebService(search)).toMatchObject({ state: 'found', address: own.url });
  expect(await findWebService({ first: place(stranger.url), known })).toEqual({ state: 'foreign' });

  // The version is still told, so the address itself counts as answering. It is the failed
  // listing, with neither recorders nor a refusal, that makes `recognise` say "silent" and not
  // "foreign".
  await own.answer(urls.getServerList, { status: 503 });
  expect(await findWebService({ first: place(own.url), known })).toEqual({ state: 'silent' });
});

test('a web service that lists no recorders without a log-in is known by its external address', async () => {
  const own = await start({ serviceLogin: 'qdm' });
  const stranger = await start({ serviceLogin: 'qdm' });
  await own.setAddresses({ external: 'https://gate.example:8443' });
  // Ways in are compared as whole strings, hence the slash at the end, which the address set above
  // lacks. With no known recorders, a matching way in is enough.
  const known = { recorders: [], waysIn: ['https://gate.example:8443/'] };
  const search = { first: place(stranger.url), others: [place(own.url)], known };
  expect(await findWebService(search)).toMatchObject({ state: 'found', address: own.url });
  expect(await findWebService({ first: place(stranger.url), known })).toEqual({ state: 'foreign' });

  await stranger.setAddresses({ external: 'http://192.168.1.5' }); // which proves nothing, since many have it
  // Although the same address stands on both sides, `getWaysIn` drops a private one from what the
  // web service names, so nothing is left to match.
  const misnamed = { recorders: [], waysIn: ['http://192.168.1.5/'] };
  expect(await findWebService({ first: place(stranger.url), known: misnamed })).toEqual({ state: 'foreign' });
});

test('a web service that has got a log-in of its own is known by its external address, and its recorders are doubtful', async () => {
  const { own, stranger, known } = await startBoth();
  // Must come after `startBoth` has read the recorders. Had the log-in been there before, `known`
  // would hold none, and the address alone would prove the web service right, with nothing
  // doubtful.
  for (const demo of [own, stranger]) await demo.setServiceLogin('qdm');
  await own.setAddresses({ external: 'http://gate.example' });
  const find = (url: string) =>
    findWebService({ first: place(url), known: { ...known, waysIn: ['http://gate.example/'] } });
  expect(await find(own.url)).toMatchObject({ state: 'found', doubtful: { missing: known.recorders } });
  expect(await find(stranger.url)).toEqual({ state: 'foreign' });
});

// The named address matches in both rows, but no known recorder is listed. One strange recorder is
// enough for "foreign"; an empty list that was read successfully leaves it open.
test.each<{ recorders: DemoOptions['recorders']; state: string }>([
  { recorders: ['northGate'], state: 'foreign' },
  { recorders: [], state: 'unproven' }, // as one's own that has just restarted
])(
  'a stranger that lists $recorders and names the external address of the site is $state',
  async ({ recorders, state }) => {
    const { known } = await startBoth();
    const liar = await start({ recorders });
    await liar.setAddresses({ external: 'http://gate.example' });
    const search = { first: place(liar.url), known: { ...known, waysIn: ['http://gate.example/'] } };
    expect(await findWebService(search)).toEqual({ state });
  },
);

test('a certificate proves nothing at an address that was only named', async () => {
  await acceptAnyCertificate();
  const { known } = await startBoth();
  const { url } = await start({ protocol: 'https', recorders: ['northGate'] });
  // As a way in, the address counts only beside a known recorder, and this demo lists another one.
  // Under `secureAddresses` the same address settles it before any recorder is asked for.
  const named = { ...known, waysIn: [url] };
  expect(await findWebService({ first: place(url), known: named })).toEqual({ state: 'foreign' });
  const reached = { ...known, secureAddresses: [url] };
  expect(await findWebService({ first: place(url), known: reached })).toMatchObject({ state: 'found' });
});

test.each<{ title: string; answer: Answer; state: string }>([
  { title: 'the oldest', answer: { body: { version: '7.6.0.0' } }, state: 'found' },
  { title: 'one that is too old', answer: { body: { version: '7.5.9.9' } }, state: 'unsupported' },
  { title: 'a router', answer: { body: '<title>Router</title>' }, state: 'silent' },
  { title: 'half a version', answer: { body: { version: '24.9.1' } }, state: 'silent' },
  { title: 'an error', answer: { status: 500, body: { version: '24.09.1.0' } }, state: 'silent' },
])('$title is $state', async ({ answer, state }) => {
  const demo = await start();
  await demo.answer(urls.version, answer);
  expect(await findWebService({ first: place(demo.url) })).toMatchObject({ state });
});

test('the log says why an address leads nowhere, once for each reason', async () => {
  const readLog = await watchLog('ServiceActions');
  const demo = await start();
  const find = () => findWebService({ first: place(demo.url) });
  // The second 502 repeats the last reason for this address and is logged at debug level only, so
  // three failures leave two entries.
  for (const answer of [{ status: 502 }, { status: 502 }, { body: '<title>Router</title>' }]) {
    await demo.answer(urls.version, answer);
    await find();
  }
  // A success in between is no news either: it clears the remembered reason and must add no entry.
  await demo.release(urls.version);
  await find();
  await demo.answer(urls.version, { status: 502 });
  await find();
  const reasons = (await readLog()).map((line) => line.split(`${demo.url} error: `)[1]);
  expect(reasons).toEqual(['HTTP 502', 'No version in the reply', 'HTTP 502']);
});

test('of several addresses at one place, HTTP counts only once HTTPS has failed, and a redirect is followed', async () => {
  await acceptAnyCertificate();
  const [plain, secure] = [await start(), await start({ protocol: 'https' })];
  await secure.hold(urls.version);
  const found = findWebService({ first: place(secure.url, plain.url) });
  // HTTPS may be released only once HTTP has been asked, which happens 300 ms later. Released
  // sooner, it could win before HTTP had its turn, and the test would not show that an answer over
  // HTTP has to wait.
  await expect.poll(() => plain.requests(urls.version)).toHaveLength(1);
  await secure.release(urls.version);
  expect(await found).toMatchObject({ address: secure.url });

  await plain.setRoad({ leadsToHttps: 302 });
  // The address found is the one behind the redirect, not the one asked. Going from HTTP to HTTPS
  // is allowed; the opposite way would count as silent.
  const behind = plain.url.replace('http:', 'https:');
  expect(await findWebService({ first: place(plain.url) })).toMatchObject({ address: behind });
});
