/*
 * Pins down, character by character, the addresses that a camera gives for frames, downloads,
 * videos, snapshots, thumbnails and live sockets. Each table row pairs the fields of a fresh
 * camera with the address expected of it: createCamera builds the camera, one of its methods gives
 * the address, and shorten takes out the host, the time and the default stream id. An empty string
 * is expected where the camera has no format that fits. The order of the fields counts too, since
 * whole strings are compared.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '..';

const { jpeg, transcodedJpeg, h264 } = KZWEB2.cameraFormats;

type Given = Partial<Pick<KZWEB2.Camera, 'formats' | 'quality' | 'resolution'>> & {
  /** At 70 % of size and quality: from 449 × 337 at quality 4 on. */
  forwards?: boolean;
  /**
   * The view gets an id of its own and only transcodedJpeg, while its source camera keeps all
   * three formats.
   */
  isView?: boolean;
};

/**
 * The default host is the one that shorten cuts off. Tests with another host have to compare the
 * whole address.
 */
function createCamera({ forwards = false, isView = false, ...fields }: Given, host = 'http://10.0.0.1') {
  const service = new KZWEB2.Service(host);
  service.jpegForwarding = new KZWEB2.ServiceJpegForwardingSettings(forwards, 70, 70);
  const camera = new KZWEB2.Camera(new KZWEB2.Server(service, 'North Gate', '1', true, 'S'), 7);
  const resolution = new KZWEB2.CameraResolution(640, 480);
  // The given fields come last, so that a row can replace a default even by null or undefined, as
  // with the resolution and the quality.
  Object.assign(camera, { formats: [jpeg, transcodedJpeg, h264], quality: 5, resolution }, fields);
  return isView ? Object.assign(camera.cloneCamera(), { id: 9001, formats: [transcodedJpeg] }) : camera;
}

/** Without the web service's own address, and with words for what differs from run to run. */
const shorten = (address: string) =>
  address
    .replace('http://10.0.0.1/', '')
    .replace(/;\d{13}$/, ';NOW')
    .replace(`stream=${KZWEB2.config.defaultStreamId}`, 'stream=DEFAULT');

/**
 * A forwarded picture goes out as the camera made it, so no size or quality is asked for.
 */
const native = 'video.web?s=S;camera=7;stream=me;search_id=9;format=jpeg;NOW';
const transcoded = 'video.web?s=S;camera=7;stream=me;search_id=9;w=500;h=300;q=4;format=transcodedJpeg;NOW';

test.each<[Given, string]>([
  [{}, transcoded],
  [{ forwards: true }, native],
  [{ forwards: true, resolution: null }, transcoded],
  [{ forwards: true, quality: undefined }, transcoded],
  [{ forwards: true, isView: true }, transcoded.replace('camera=7', 'camera=9001')],
  [{ formats: [jpeg] }, native],
  [
    { formats: [transcodedJpeg] },
    'legacygetframe.web?s=S;camera=7;q=4;w=500;h=300;search_id=9;stream=me;NOW',
  ],
  [{ formats: [h264] }, ''],
])('a camera with %j has its frames at %s', (given, address) => {
  expect(shorten(createCamera(given).getFrame(500, 300, 4, '9', 'me'))).toBe(address);
});

/**
 * The name is percent-encoded, since a bare semicolon in it would read as the end of the field.
 */
const file = 'download=T%C3%BCr%3B1.jpg;stream=DEFAULT';

// Only the quality decides here. With forwarding at 70 %, a camera at quality 5 has its limit at
// 3.5, and the 4 asked for is above it: native. At quality 6 the limit is 4.2, and the same 4 is
// transcoded.
test.each<[Given, string]>([
  [{}, `video.web?s=S;camera=7;${file};q=4;format=transcodedJpeg;NOW`],
  [{ forwards: true }, `video.web?s=S;camera=7;${file};format=jpeg;NOW`],
  [{ forwards: true, quality: 6 }, `video.web?s=S;camera=7;${file};q=4;format=transcodedJpeg;NOW`],
  [{ formats: [jpeg] }, `video.web?s=S;camera=7;${file};format=jpeg;NOW`],
  [{ isView: true }, `legacygetframe.web?s=S;camera=9001;q=4;${file};NOW`],
  [{ formats: [h264] }, ''],
])('a camera with %j has its downloads at %s', (given, address) => {
  expect(shorten(createCamera(given).getDownloadFrame('Tür;1.jpg', 4))).toBe(address);
});

const time = new Date('2024-05-06T07:08:09.123Z');
const snapshot = 'searchsnapshot.web?s=S&camera=7&time=2024-05-06T07:08:09.123Z';
const thumbnailOf = (camera: KZWEB2.Camera) =>
  new KZWEB2.ThumbnailSearchInfo('T9', camera, 0, 0).getThumbnailImageUrl(500, 300, 4);

// Sizes appear only with transcodedJpeg: h264 drops the 500, 300 and 4 that it is given. A
// snapshot width of 0 is left out, while h=300 and q=4 stay.
test.each<[string, Given, (camera: KZWEB2.Camera) => string]>([
  [
    'video.web?s=S;camera=7;format=h264;stream=me;search_id=9;download=a%20b;multipart_encode=1;NOW',
    {},
    (camera) => camera.getVideo(h264, 9, 'me', 'a b', 500, 300, 4, true),
  ],
  [
    'video.web?s=S;camera=7;format=transcodedJpeg;stream=DEFAULT;w=500;NOW',
    {},
    (camera) => camera.getVideo(transcodedJpeg, undefined, undefined, undefined, 500),
  ],
  ['', { formats: [jpeg] }, (camera) => camera.getVideo(h264)],
  ['', { formats: [transcodedJpeg] }, (camera) => camera.getVideo(transcodedJpeg)],
  [
    `${snapshot}&format=transcodedJpeg&h=300&q=4`,
    {},
    (camera) => camera.getSearchSnapshot(time, transcodedJpeg, 0, 300, 4),
  ],
  [
    `${snapshot}&format=jpeg`,
    { forwards: true },
    (camera) => camera.getSearchSnapshot(time, transcodedJpeg, 500, 300, 4),
  ],
  ['cachedthumbnail.web?s=S&camera=7&size=80x80', {}, (camera) => camera.getThumbnailUrl()],
  ['thumbnail.web?s=T9;frame=0;w=500;h=300;q=4;format=transcodedJpeg', {}, thumbnailOf],
  ['thumbnail.web?s=T9;frame=0;format=jpeg', { forwards: true }, thumbnailOf],
  ['', { formats: [h264] }, thumbnailOf],
])('"%s" is the address for a camera with %j', (address, given, addressOf) => {
  expect(shorten(addressOf(createCamera(given)))).toBe(address);
});

// The first host has "http" in its name as well, which must survive: only the scheme turns into ws
// or wss. No time is added to these addresses.
test.each([
  {
    host: 'http://http.test',
    format: h264,
    url: 'ws://http.test/video.web?s=S&camera=7&format=h264&stream=me',
  },
  {
    host: 'https://h.test:8443',
    format: transcodedJpeg,
    url: 'wss://h.test:8443/video.web?s=S&camera=7&format=transcodedJpeg&stream=me&w=500&h=300&q=4',
  },
])('live $format from $host comes over $url', ({ host, format, url }) => {
  expect(createCamera({}, host).getVideoStream(format, 'me', 500, 300, 4)).toMatchObject({ url, format });
});
