/*
 * Sends the calls of `CloudArchiveUtils` to a demo archive and compares what comes back with what
 * the archive was told to answer. Tests that need a server start one with `startArchive`, set
 * replies for a path with `demo.answer`, and may read from `demo.requests` what was asked. Picture
 * addresses and clip texts are worked out from arguments alone, so their tests start none. The
 * request timeout is state that all tests share, and is put back after each.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../../../../../demo/archive/account';
import type { Answer } from '../../../../../demo/steering';
import { startDemo } from '../../../../../test/browser/demo';
import * as KZWEB2 from '../../../api-v2';
import { ArchiveMetadata } from './ArchiveMetadata';
import { CloudArchiveError, CloudArchiveUtils } from './CloudArchiveUtils';

const { login, getCameras, getMetadata, getSnapshotUrl } = CloudArchiveUtils;
const { email, password } = ARCHIVE_ACCOUNT;
const camerasPath = `${ARCHIVE_PATH}/cameras`;

/**
 * Read while the module loads, before a test shortens it to 100 ms. Unless it is put back, later
 * tests would give up on slower replies.
 */
const { requestTimeout } = KZWEB2.config;
afterEach(() => Object.assign(KZWEB2.config, { requestTimeout }));

async function startArchive() {
  const demo = await startDemo({ recorders: ['testRoom'] });
  return { demo, url: `${demo.url}${ARCHIVE_PATH}` };
}

/**
 * Ids run on from `first`: `page(44, 256)` holds c-256 to c-299 and repeats none of `page(256)`. A
 * full page without a new id would end the listing.
 */
const page = (count: number, first = 0): Answer => ({
  body: {
    message: Array.from({ length: count }, (_, index) => ({
      id: `c-${first + index}`,
      mac_address: `00163e_${first + index}`,
    })),
  },
});

/** The same page with something in place of its first camera. */
const pageWith = (odd: unknown, count: number, first = 0): Answer => {
  const { body } = page(count, first);
  return { body: { message: [odd, ...(body as { message: unknown[] }).message.slice(1)] } };
};

test('a log-in opens the way to the clips in and around a span', async () => {
  const { demo, url } = await startArchive();
  // Asked before the log-in, so that the 401 shows the later success to come from the log-in.
  await expect(getCameras(url)).rejects.toThrow('401');
  await login(url, email, password);
  const { cameras } = await getCameras(url);
  const [camera] = cameras;
  // Two hours before the current hour began: 10:25 UTC gives 08:00:00.000. The ten minutes from
  // there are always over.
  const start = new Date(new Date().setUTCMinutes(-120, 0, 0));
  const end = new Date(start.getTime() + 600_000);
  const { archiveId, items } = await getMetadata(url, `${camera?.id}`, start, end);

  expect([archiveId, items.length > 0]).toEqual([camera?.id, true]);
  const [asked] = await demo.requests(`${camerasPath}/${archiveId}/archives`);
  // The span is widened by 29 seconds on both sides: 08:00:00 to 08:10:00 is asked for as 07:59:31
  // to 08:10:29.
  expect(asked?.query.map(([name, time]) => [name, Date.parse(time)])).toEqual([
    ['start', start.getTime() - 29_000],
    ['stop', end.getTime() + 29_000],
  ]);
});

// The three ways in which a listing ends: 44 entries are fewer than 256, so page 2 is the last;
// after two full pages only the empty third one tells that nothing follows; and a repeated page
// adds no new id, so the second request is the last.
test.each([
  { cloud: '300 cameras', pages: [page(256), page(44, 256)], requests: 2, cameras: 300 },
  { cloud: '512 cameras', pages: [page(256), page(256, 256), page(0)], requests: 3, cameras: 512 },
  { cloud: 'the same page for ever', pages: [page(256)], requests: 2, cameras: 256 },
])('a cloud with $cloud is asked $requests times', async ({ pages, requests, cameras }) => {
  const { demo, url } = await startArchive();
  await demo.answer(camerasPath, ...pages);
  expect((await getCameras(url)).cameras).toHaveLength(cameras);
  const asked = await demo.requests(camerasPath);
  expect(asked.map(({ query }) => new URLSearchParams(query).get('page'))).toEqual(
    Array.from({ length: requests }, (_, index) => `${index + 1}`),
  );
});

// None of these may pass for an archive without cameras or clips. The 500 does carry an empty
// list, but its status rejects before the body is read. Replies without an array in `message`
// count as damaged pages, and two of them with no camera found reject as well.
test.each<Answer>([
  { status: 500, body: { message: [] } },
  { body: { success: true } },
  { body: { message: 'Log in' } },
  { body: null },
  { body: '<html>Log in</html>' },
  { fault: 'drop' },
  { fault: 'silence' },
])('the answer %o holds no empty list', async (answer) => {
  const { demo, url } = await startArchive();
  // `inTime` reads the config when a call starts, so each of the two calls below gives up after
  // 100 ms.
  if (answer.fault === 'silence') KZWEB2.config.requestTimeout = 100;
  await demo.answer('*', answer);
  await expect(getCameras(url)).rejects.toThrow(CloudArchiveError);
  await expect(getMetadata(url, 'c/1?', new Date(0), new Date())).rejects.toThrow(CloudArchiveError);
});

test('nothing more is asked once nobody wants it', async () => {
  const { demo, url } = await startArchive();
  await demo.hold(camerasPath);
  const search = new AbortController();
  const cameras = getCameras(url, search.signal);
  // Waits until the request has reached the server. An abort before that would not show that a
  // running request is ended.
  await expect.poll(() => demo.requests(camerasPath)).toHaveLength(1);
  search.abort();
  await expect(cameras).rejects.toThrow(CloudArchiveError);
  await expect(login(url, email, password, search.signal)).rejects.toThrow(CloudArchiveError);
  expect(await demo.requests(`${ARCHIVE_PATH}/users/login`)).toEqual([]);
});

test('a refused log-in is told from one that got lost, without a word of where it went', async () => {
  const { demo, url } = await startArchive();
  // A rejection becomes a value here, so that both errors can be compared side by side.
  const refusal = await login(url, email, 'guess').catch((error) => error);
  await demo.answer(`${ARCHIVE_PATH}/users/login`, { fault: 'drop' });
  const loss = await login(url, email, password).catch((error) => error);
  expect([refusal.isRefusal, loss.isRefusal]).toEqual([true, false]);
  // The causes are looked at too: the browser's own error may name the address, and would bring it
  // into a log if it were passed on.
  expect(`${refusal} ${loss} ${refusal.cause} ${loss.cause}`).not.toContain(new URL(url).host);
});

test.each(['', '/cloud', 'cloud.example', 'https://', 'ftp://cloud.example'])(
  'no log-in goes to the address "%s"',
  async (url) => {
    const fetch = vi.spyOn(window, 'fetch');
    await expect(login(url, email, password)).rejects.toThrow(CloudArchiveError);
    expect(fetch).not.toHaveBeenCalled();
    fetch.mockRestore();
  },
);

test('the address of a picture names its camera and its time', () => {
  expect(getSnapshotUrl('https://a.example', 'gate/1', new Date('2024-03-01T10:00:00.500Z'))).toBe(
    'https://a.example/cameras/gate%2F1/archives/snapshot?time=2024-03-01T10:00:00.500Z',
  );
});

// A page is full by its raw entries, not by the readable ones: 255 cameras and one odd entry still
// make 256, so page 2 is asked for and 255 + 44 = 299. One damaged page is stepped over, as in 256
// + 44 = 300, but makes the list no longer whole.
test.each([
  { odd: 'an entry that is none', pages: [pageWith(null, 256), page(44, 256)], cameras: 299 },
  {
    odd: 'a camera without an id',
    pages: [pageWith({ mac_address: 'x' }, 256), page(44, 256)],
    cameras: 299,
  },
  { odd: 'a first page without a list', pages: [{ body: {} }, page(44, 256)], cameras: 44, isWhole: false },
  {
    odd: 'a page that is no JSON',
    pages: [page(256), { body: '{' }, page(44, 512)],
    cameras: 300,
    isWhole: false,
  },
  { odd: 'no list behind the last page', pages: [page(256), { body: {} }], cameras: 256, isWhole: false },
])('$odd costs no other camera', async ({ pages, cameras, isWhole = true }) => {
  const { demo, url } = await startArchive();
  await demo.answer(camerasPath, ...pages);
  const listed = await getCameras(url);
  expect([listed.cameras.length, listed.isWhole]).toEqual([cameras, isWhole]);
});

const start = new Date('2024-03-01T10:00:00Z');
const sound = { id: 'clip', blob_tier: 3, metadata: { start_time: +start, end_time: +start } };
const unknown = new Date(0); // where the model of a search leaves it out

// Times may come as numbers, as ISO text or as digits in a text. The last case is an object whose
// `toString` can't be called, so that turning it into text would throw.
test.each([
  { clip: { metadata: { recording_type: 'alarm' } }, is: { type: 'alarm' } },
  { clip: { metadata: { start_time: '2024-03-01T10:00:00Z', end_time: `${+start}` } }, is: {} },
  { clip: { id: 7, blob_tier: '5' }, is: { clipId: '7', blobTier: 5 } },
  { clip: { blob_tier: null, metadata: { recording_type: {} } }, is: { blobTier: 1 } },
  { clip: { metadata: { start_time: true } }, is: { start: unknown } },
  { clip: { metadata: { end_time: { toString: 1 } } }, is: { end: unknown } },
])('the clip $clip is read as $is', ({ clip, is }) => {
  // The cloud sends `metadata` as JSON text inside the clip. It stands last in the spread, or the
  // plain object of `clip` would replace it.
  const metadata = JSON.stringify({ ...sound.metadata, ...clip.metadata });
  const { items } = ArchiveMetadata.fromSource('https://a.example', 'c-1', [{ ...sound, ...clip, metadata }]);
  expect(items).toEqual([{ start, end: start, type: 'none', clipId: 'clip', blobTier: 3, ...is }]);
});

test.each([null, {}, 5, '', 'null', '{"start_time":17092'])(
  'a clip with the text %j has no time, and costs no other clip',
  (metadata) => {
    const whole = { ...sound, metadata: JSON.stringify(sound.metadata) };
    // Of these four, the null entry and the clip without an id are dropped. The clip with the odd
    // text stays, with unknown times, and the sound one after it is read as usual.
    const clips = [null, { ...whole, id: null }, { ...whole, metadata }, whole];
    const { items } = ArchiveMetadata.fromSource('https://a.example', 'c-1', clips);
    expect(items.map((clip) => [clip.start, clip.end])).toEqual([
      [unknown, unknown],
      [start, start],
    ]);
  },
);
