/*
 * Checks the names that recordingName gives to exported files: once for cameras on two recorders,
 * read by a clock with a fixed offset, and once for no camera at all, read by the clock of the
 * device.
 */
import { Clock, deviceClock } from '@brinmoor/recordings';
import { expect, onTestFinished, test } from 'vitest';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import * as KZWEB2 from '../../../api-v2';
import { state } from '../../state/state';
import { createSystem } from '../../systems/createSystem';
import { recordingName } from './recordingName';

test('a file is named after its camera, its time and, where two recorders have a camera of that name, its recorder', () => {
  const service = new KZWEB2.Service('https://gate.example/');
  const [gate] = ['North', 'South'].map((name, id) => {
    const server = new KZWEB2.Server(service, name, `${id}`);
    // Both recorders have a Camera 1, so its file name starts with the recorder. The second name
    // is found on one recorder alone and goes without, its colon turned into a dash.
    const cameras = ['Camera 1', `${name}: gate`].map(
      (text, place) => new KZWEB2.Camera(server, place, 0, text),
    );
    const instance = { ...createSystem(server), cameras, loaded: true };
    const flags = { loginFailed: false, loginError: false, loginCanceled: false, configError: false };
    state.serversInfo.push({ instance, ...flags });
    return instance;
  });
  onTestFinished(() => void state.serversInfo.splice(0));
  const time = new Date('2026-01-10T05:00Z');
  // 05:00 UTC is 10:30 at an offset of 5.5 hours.
  expect(gate?.cameras.map((camera) => recordingName(camera, time, new Clock(5.5)))).toEqual([
    'North-Camera 1-01-10-2026-10-30-00 AM GMT+5-30',
    'North- gate-01-10-2026-10-30-00 AM GMT+5-30',
  ]);
});

test('two files of the night in which the clocks go back have different names', async () => {
  await setTimeZone('Europe/Berlin');
  const times = ['2026-10-25T00:10Z', '2026-10-25T01:10Z'].map((time) => new Date(time));
  // Berlin leaves summer time at 01:00 UTC, so both times read 02:10 there, and just the offset
  // tells them apart.
  expect(times.map((time) => recordingName(undefined, time, deviceClock))).toEqual([
    'Export-10-25-2026-02-10-00 AM GMT+2-00',
    'Export-10-25-2026-02-10-00 AM GMT+1-00',
  ]);
});
