import { expect, test } from 'vitest';
import { DeviceConfig, DeviceConfigCameraInfo } from '../../../api-v2/admin/DeviceConfig';
import { describeDevice } from './describeDevice';

const primary = (id: string, name: string) => new DeviceConfigCameraInfo(id, id, name, true);

test.each([
  { what: 'camera', name: 'Yard', cameras: [primary('1', 'Yard')], text: 'Yard\n10.0.0.3:8080' },
  {
    what: 'encoder',
    name: 'Encoder',
    cameras: [
      primary('1', 'Yard'),
      new DeviceConfigCameraInfo('2', '1', 'Yard, small'),
      primary('3', 'Gate'),
    ],
    text: 'Encoder\n10.0.0.3:8080\nYard, Gate',
  },
])('the $what is told with each of its cameras once', ({ name, cameras, text }) => {
  const device = new DeviceConfig(7, name, '10.0.0.3', 8080);
  device.cameraInfo = cameras;
  expect(describeDevice(device)).toBe(text);
});
