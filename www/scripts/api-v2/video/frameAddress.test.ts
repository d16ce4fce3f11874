import { expect, test } from 'vitest';
import { Server } from '../Server';
import { Service } from '../Service';
import { ServiceJpegForwardingSettings } from '../service/ServiceJpegForwardingSettings';
import { Camera, CameraResolution } from './Camera';

const service = new Service('http://10.0.0.1');
const server = new Server(service, 'North Gate', '1', true, '0x1f');

/** The address without the time that ends it. */
function frameOf({
  formats,
  forwards = false,
  searchId,
}: {
  formats: string[];
  forwards?: boolean;
  searchId?: string;
}) {
  service.jpegForwarding = new ServiceJpegForwardingSettings(forwards, 0, 0);
  const camera = new Camera(server, 771, 0, 'Front door');
  camera.formats = formats;
  camera.resolution = new CameraResolution(1920, 1080);
  camera.quality = 8;
  return camera.getFrame(320, 180, 5, searchId, 'me').replace(/;\d{13}$/, ';NOW');
}

const size = 'w=320;h=180;q=5;format=transcodedJpeg';

test.each([
  { formats: ['jpeg', 'transcodedJpeg'], address: `video.web?s=0x1f;camera=771;stream=me;${size};NOW` },
  {
    formats: ['jpeg', 'transcodedJpeg'],
    searchId: '9',
    address: `video.web?s=0x1f;camera=771;stream=me;search_id=9;${size};NOW`,
  },
  {
    formats: ['jpeg', 'transcodedJpeg'],
    forwards: true,
    address: 'video.web?s=0x1f;camera=771;stream=me;format=jpeg;NOW',
  },
  { formats: ['jpeg'], address: 'video.web?s=0x1f;camera=771;stream=me;format=jpeg;NOW' },
  {
    formats: ['transcodedJpeg'],
    address: 'legacygetframe.web?s=0x1f;camera=771;q=5;w=320;h=180;stream=me;NOW',
  },
  { formats: ['h264'], address: '' },
])('a camera with $formats (forwarding $forwards) has its frames at $address', ({ address, ...camera }) => {
  expect(frameOf(camera)).toBe(address && `http://10.0.0.1/${address}`);
});
