/*
 * Checks how a web service works out its address, when it has camera frames forwarded, and what it
 * forgets on moving to another host. The addresses and the forwarding rule are tested on plain
 * objects. The last test runs two demo services and follows one object from the first to the
 * second, through a log-in to the list of recorders.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../test/browser/answerOf';
import { startDemo } from '../../../test/browser/demo';
import * as KZWEB2 from '.';

const page = `${location.origin}/`;

// An address without a scheme gets http, and the third argument replaces the first two. With no
// host, the origin of the page is used.
test.each([
  { given: ['10.0.0.5:8080'], url: 'http://10.0.0.5:8080/' },
  { given: ['https://gate.example.test/'], url: 'https://gate.example.test/' },
  { given: ['HTTPS://Gate.example.test'], url: 'https://Gate.example.test/' },
  { given: ['http://gate', '/dir/'], url: 'http://gate/dir/' },
  { given: ['http://gate', '/dir/', 'http://other'], url: 'http://other/' },
  { given: [], url: page },
  { given: ['', '/dir/'], url: `${page}dir/` },
])('a web service made from $given is asked at $url', ({ given, url }) => {
  const service = new KZWEB2.Service(...given);
  expect(service.url()).toBe(url);
  expect(service.isXss()).toBe(!url.startsWith(page));
  service.setUrl('Moved.example.test');
  // Moving changes where calls go, while hostUrl keeps what the constructor was given.
  expect([service.url(), service.hostUrl]).toEqual(['http://Moved.example.test/', given[0] ?? '']);
  expect(service.isXss()).toBe(true);
  service.ignoreXss = true;
  expect(service.isXss()).toBe(false);
});

test('what is no address makes a web service that can not be reached', async () => {
  const service = new KZWEB2.Service('http://my gate:x');
  expect(service.isXss()).toBe(true);
  service.ignoreXss = true;
  // The promise takes the callback's first argument, the status. A malformed address has to end in
  // an ordinary failed status, neither thrown nor left without an answer.
  const status = await new Promise((resolve) => service.getServers(resolve));
  expect(status).toEqual(new KZWEB2.ResponseStatus(false, 'An error occurred.'));
});

const { jpeg, transcodedJpeg } = KZWEB2.cameraFormats;

// 70 percent of 640 by 480 is 448 by 336: exactly that is not enough, but one pixel more in either
// direction is. Quality 4 of the camera's 5 is 80 percent and passes, while 3 is 60 percent and
// fails even at full size. With thresholds of 0 the last row fails on its format alone.
test.each([
  { size: [449, 10], quality: 4, thresholds: [70, 70], formats: [jpeg], isForwarded: true },
  { size: [10, 337], quality: 4, thresholds: [70, 70], formats: [jpeg], isForwarded: true },
  { size: [448, 336], quality: 4, thresholds: [70, 70], formats: [jpeg], isForwarded: false },
  { size: [640, 480], quality: 3, thresholds: [70, 70], formats: [jpeg], isForwarded: false },
  { size: [1, 1], quality: 1, thresholds: [0, 0], formats: [jpeg], isForwarded: true },
  { size: [640, 480], quality: 9, thresholds: [0, 0], formats: [transcodedJpeg], isForwarded: false },
])('a frame of $size at quality $quality comes from the camera itself: $isForwarded', (request) => {
  const [width = 0, height = 0] = request.size;
  const settings = new KZWEB2.ServiceJpegForwardingSettings(true, ...request.thresholds);
  const camera = { formats: request.formats, quality: 5, resolution: new KZWEB2.CameraResolution(640, 480) };
  expect(settings.shouldForward(camera, width, height, request.quality)).toBe(request.isForwarded);
});

test('nothing of a web service is taken for true of another one, and its log-in stays with it', async () => {
  const old = await startDemo({ version: '7.5.0.0', anyOrigin: true });
  const guarded = await startDemo({ serviceLogin: 'qdm', recorders: ['northGate'] });
  const service = new KZWEB2.Service(old.url);
  service.ignoreXss = true;
  const listRecorders = () =>
    answerOf<[KZWEB2.ResponseStatus, KZWEB2.Server[]?]>((callback) => service.getServers(callback));
  // Lets the service learn the old host's version and recorders first, so that there is something
  // to forget.
  await answerOf((callback) => service.version(callback));
  const [, [depot] = []] = await listRecorders();
  Object.assign(service.auth, { type: 'qdm', token: 'T-1' });
  service.resourceKey = 'K-1';

  service.changeHost(guarded.url);
  expect(service).toMatchObject({ hostUrl: guarded.url, resourceKey: '', csrf: undefined });
  expect(service.auth).toMatchObject({ type: '', token: '' });
  await answerOf((callback) => service.version(callback));
  await answerOf((callback) => service.auth.getType(callback));
  // The umlaut, the space and the ampersand must reach the service intact for this log-in to
  // succeed.
  await answerOf((callback) => service.auth.authenticate(callback, 'operator', 'pä ss&1'));
  const [status, servers] = await listRecorders();
  expect(status.success).toBe(true); // the log-in went along
  expect(servers).toMatchObject([{ name: 'North Gate' }]);
  // Compares by identity: the recorder object of the old host must not be reused for the new one.
  expect(servers).not.toContain(depot);
});
