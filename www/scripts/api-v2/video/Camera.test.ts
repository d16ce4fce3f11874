import { expect, test } from 'vitest';
import { cameraFormats, ptzTypes } from '../head/mediaTypes';
import { Server } from '../Server';
import { Service } from '../Service';
import { Camera, CameraResolution } from './Camera';

const server = new Server(new Service('http://recorder.test'), 'Warehouse', '12');

test('a clone is free to become a view of its own', () => {
  const resolution = new CameraResolution(1920, 1080);
  const formats = [cameraFormats.jpeg, cameraFormats.h264];
  const gate = new Camera(
    server,
    9,
    0,
    'Gate',
    true,
    false,
    true,
    {},
    ptzTypes.standard,
    [],
    formats,
    resolution,
    8,
    15,
    4,
  );
  gate.isRVWOverride = true;

  const clone = gate.cloneCamera();
  clone.id = 100;
  clone.formats = [cameraFormats.transcodedJpeg];

  expect(clone).toMatchObject({
    name: 'Gate',
    quality: 8,
    parentId: 9,
    frameRate: -1,
    isRVWOverride: true,
    resolution,
  });
  expect(clone.sourceCamera).toBe(gate);
  expect([clone.supportsGetFrame(), clone.supportsGetVideo()]).toEqual([true, false]);
  expect([gate.id, gate.supportsGetVideo()]).toEqual([9, true]);
});

test('a camera says by its list of formats what can be had, also when that has changed', () => {
  const gate = new Camera(server, 9);
  const offered = () => [gate.supportsGetFrame(), gate.supportsGetVideo()];
  expect(offered()).toEqual([false, false]);
  gate.formats = [cameraFormats.jpeg];
  expect(offered()).toEqual([true, false]);
  gate.formats = [cameraFormats.h264];
  expect(offered()).toEqual([false, true]);
});

test('a speed that could not be sent does not pass for one that was', () => {
  const service = new Service('http://recorder.test');
  service.csrf = true;
  const yard = new Camera(new Server(service, 'Warehouse', '12', false), 9, 0, 'Yard', true);
  expect(() => yard.setPtzSpeed(30)).toThrow('CSRF enforced, passthrough will not work.');
  expect(yard.getPtzSpeed()).toBeUndefined();
});
