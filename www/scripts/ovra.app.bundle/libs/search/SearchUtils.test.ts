/*
 * Checks by which clock the start of a selection is read, for a camera, a microphone followed by
 * that camera, and a copy in the cloud. An undefined offset stands for the device's own clock.
 */
import { expect, test } from 'vitest';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import * as KZWEB2 from '../../../api-v2';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import { getSelectionClock } from './SearchUtils';

// Kathmandu is 5.75 hours ahead of GMT, so a recorder with that offset brings no clock of its own
// there. An offset of 0 must still count: a mere truth test would take it for a missing one.
test.each([
  { device: 'Europe/London', gmtOffset: 5.75, inForce: 5.75 },
  { device: 'Asia/Kathmandu', gmtOffset: 5.75, inForce: undefined },
  { device: 'Asia/Kathmandu', gmtOffset: 0, inForce: 0 },
  { device: 'Asia/Kathmandu', gmtOffset: 0, useServerTime: false, inForce: undefined },
  { device: 'Asia/Kathmandu', gmtOffset: undefined, inForce: undefined },
])(
  'with server time $useServerTime, GMT $gmtOffset counts in $device: $inForce',
  async ({ device, gmtOffset, useServerTime = true, inForce }) => {
    await setTimeZone(device);
    const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1');
    if (gmtOffset !== undefined) Object.assign(server, { gmtOffset, osd: true });
    const source = new KZWEB2.Camera(server, 1);
    const camera = new Camera(source);
    server.macAddress = '00-16-3E';
    const copy = new Camera(ArchiveCamera.fromCamera(source, { id: 1 }));
    const microphone = new AudioDevice(new KZWEB2.AudioDevice(server, '2'));
    for (const items of [[camera], [microphone, camera], [copy]]) {
      expect(getSelectionClock({ items, useServerTime }).offset).toBe(inForce);
    }
    // Without a first item there is no recorder to ask.
    expect(getSelectionClock({ items: [], useServerTime }).offset).toBe(undefined);
  },
);
