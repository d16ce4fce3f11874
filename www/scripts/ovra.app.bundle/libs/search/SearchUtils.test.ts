import { Clock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import * as KZWEB2 from '../../../api-v2';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import { dateTimeText } from '../UiUtils';
import { clientDateToGmtOffsetDate, getSelectionGmtOffset, gmtOffsetDateToClientDate } from './SearchUtils';

test.each<{ device: string; gmtOffset?: number; instant: string; shown: string; searched?: string }>([
  { device: 'America/New_York', gmtOffset: 5.5, instant: '2026-01-10T12:00Z', shown: '01/10/2026 05:30 PM' },
  { device: 'Asia/Kolkata', gmtOffset: -3.5, instant: '2026-01-10T02:00Z', shown: '01/09/2026 10:30 PM' },
  { device: 'Asia/Kathmandu', gmtOffset: 0, instant: '2026-07-10T23:59Z', shown: '07/10/2026 11:59 PM' },
  { device: 'Pacific/Apia', gmtOffset: -11, instant: '2026-07-10T10:00Z', shown: '07/09/2026 11:00 PM' },
  // Today's offset of the device is another one.
  { device: 'Europe/Berlin', gmtOffset: 8, instant: '2026-07-10T12:00Z', shown: '07/10/2026 08:00 PM' },
  { device: 'Europe/Berlin', gmtOffset: 8, instant: '2026-01-10T12:00Z', shown: '01/10/2026 08:00 PM' },
  // The device's clock goes back an hour between the two, and shows the time between them twice.
  { device: 'Europe/Berlin', gmtOffset: 0, instant: '2026-10-25T01:30Z', shown: '10/25/2026 01:30 AM' },
  { device: 'Europe/Berlin', gmtOffset: 0, instant: '2026-10-25T02:30Z', shown: '10/25/2026 02:30 AM' },
  { device: 'Europe/Berlin', gmtOffset: 0, instant: '2026-10-25T03:30Z', shown: '10/25/2026 03:30 AM' },
  { device: 'Europe/Berlin', instant: '2026-10-25T00:30Z', shown: '10/25/2026 02:30 AM' },
  { device: 'Europe/Berlin', instant: '2026-10-25T01:30Z', shown: '10/25/2026 02:30 AM' },
  // It goes on an hour: there is no half past two for the device, nor half past midnight.
  {
    device: 'Europe/Berlin',
    gmtOffset: 0,
    instant: '2026-03-29T02:30Z',
    shown: '03/29/2026 03:30 AM',
    searched: '2026-03-29T03:30Z',
  },
  {
    device: 'America/Santiago',
    gmtOffset: -4,
    instant: '2026-09-06T04:30Z',
    shown: '09/06/2026 01:30 AM',
    searched: '2026-09-06T05:30Z',
  },
  { device: 'America/Santiago', gmtOffset: -4, instant: '2026-09-06T05:00Z', shown: '09/06/2026 01:00 AM' },
])(
  'on a device in $device, $instant at GMT $gmtOffset reads $shown',
  async ({ device, gmtOffset, instant, shown, searched = instant }) => {
    await setTimeZone(device);
    const picked = clientDateToGmtOffsetDate(new Date(instant), gmtOffset);
    expect(dateTimeText(picked, false)).toBe(shown);
    const found = gmtOffsetDateToClientDate(picked, gmtOffset);
    expect(found).toEqual(new Date(searched));
    // The timeline and the list make their texts of the instant, and say the same.
    expect(dateTimeText(found, false, new Clock(gmtOffset))).toBe(shown);
  },
);

test.each([
  { device: 'Europe/London', gmtOffset: 5.75, inForce: 5.75 },
  { device: 'Asia/Kathmandu', gmtOffset: 5.75, inForce: undefined },
  { device: 'Asia/Kathmandu', gmtOffset: 0, inForce: 0 },
  { device: 'Asia/Kathmandu', gmtOffset: 0, useServerTime: false, inForce: undefined },
])(
  'with server time $useServerTime, GMT $gmtOffset counts in $device: $inForce',
  async ({ device, gmtOffset, useServerTime = true, inForce }) => {
    await setTimeZone(device);
    const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1');
    server.gmtOffset = gmtOffset;
    const camera = new Camera(new KZWEB2.Camera(server, 1));
    const microphone = new AudioDevice(new KZWEB2.AudioDevice(server, '2'));
    for (const items of [[camera], [microphone, camera]]) {
      expect(getSelectionGmtOffset({ items, useServerTime })).toBe(inForce);
    }
    expect(getSelectionGmtOffset({ items: [], useServerTime })).toBe(undefined);
  },
);
