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

const { requestTimeout } = KZWEB2.config;
afterEach(() => Object.assign(KZWEB2.config, { requestTimeout }));

async function startArchive() {
  const demo = await startDemo({ recorders: ['testRoom'] });
  return { demo, url: `${demo.url}${ARCHIVE_PATH}` };
}

const page = (count: number, first = 0): Answer => ({
  body: { message: Array.from({ length: count }, (_, index) => ({ id: `c-${first + index}` })) },
});

test('a log-in opens the way to the clips in and around a span', async () => {
  const { demo, url } = await startArchive();
  await expect(getCameras(url)).rejects.toThrow('401');
  await login(url, email, password);
  const [camera] = await getCameras(url);
  const start = new Date(new Date().setUTCMinutes(-120, 0, 0));
  const end = new Date(start.getTime() + 600_000);
  const { archiveId, items } = await getMetadata(url, `${camera?.id}`, start, end);

  expect([archiveId, items.length > 0]).toEqual([camera?.id, true]);
  const [asked] = await demo.requests(`${camerasPath}/${archiveId}/archives`);
  expect(asked?.query.map(([name, time]) => [name, Date.parse(time)])).toEqual([
    ['start', start.getTime() - 29_000],
    ['stop', end.getTime() + 29_000],
  ]);
});

test.each([
  { cloud: '300 cameras', pages: [page(256), page(44, 256)], requests: 2, cameras: 300 },
  { cloud: '512 cameras', pages: [page(256), page(256, 256), page(0)], requests: 3, cameras: 512 },
  { cloud: 'the same page for ever', pages: [page(256)], requests: 2, cameras: 256 },
])('a cloud with $cloud is asked $requests times', async ({ pages, requests, cameras }) => {
  const { demo, url } = await startArchive();
  await demo.answer(camerasPath, ...pages);
  expect(await getCameras(url)).toHaveLength(cameras);
  const asked = await demo.requests(camerasPath);
  expect(asked.map(({ query }) => new URLSearchParams(query).get('page'))).toEqual(
    Array.from({ length: requests }, (_, index) => `${index + 1}`),
  );
});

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
  await expect.poll(() => demo.requests(camerasPath)).toHaveLength(1);
  search.abort();
  await expect(cameras).rejects.toThrow(CloudArchiveError);
  await expect(login(url, email, password, search.signal)).rejects.toThrow(CloudArchiveError);
  expect(await demo.requests(`${ARCHIVE_PATH}/users/login`)).toEqual([]);
});

test('a refused log-in is told from one that got lost, without a word of where it went', async () => {
  const { demo, url } = await startArchive();
  const refusal = await login(url, email, 'guess').catch((error) => error);
  await demo.answer(`${ARCHIVE_PATH}/users/login`, { fault: 'drop' });
  const loss = await login(url, email, password).catch((error) => error);
  expect([refusal.isRefusal, loss.isRefusal]).toEqual([true, false]);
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

const start = new Date('2024-03-01T10:00:00Z');
test.each([
  { metadata: '{"start_time":1709287200000,"end_time":1709287200000,"recording_type":"alarm"}', at: start },
  {
    metadata: '{"start_time":"2024-03-01T10:00:00Z","end_time":"2024-03-01T10:00:00Z"}',
    at: start,
    type: 'none',
  },
  { metadata: '{"start_time":17092', at: new Date(0), type: 'none' },
  { metadata: 'null', at: new Date(0), type: 'none' },
])('a clip with the text $metadata begins $at', ({ metadata, at, ...more }) => {
  const { items } = ArchiveMetadata.fromSource('https://a.example', 'c-1', [
    { id: 'clip', blob_tier: 3, metadata },
  ]);
  expect(items).toEqual([{ start: at, end: at, type: 'alarm', clipId: 'clip', blobTier: 3, ...more }]);
});
