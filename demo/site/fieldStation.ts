import { audioDeviceNativeFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { nameAndClock } from './cameraSettings';
import { northGate } from './northGate';
import type { Camera, Recorder } from './records';
import { system } from './systems';
import { daysAgo } from './times';
import { unfurnished } from './unfurnished';
import { strangers } from './userGroups';

const HOUR = 3_600_000;

/** Minutes between its clocks and those of whoever tries it. */
const AWAY = 330;

const USUAL = { width: 1280, height: 720, frameRate: 15, osd: nameAndClock };

/** The cloud holds all but the last one, which sends no H.264. */
const cameras: Camera[] = [
  { id: 1, name: 'Approach', scene: 'gate', clip: 'gate', ...USUAL },
  { id: 2, name: 'Main Entrance', scene: 'entrance', clip: 'entrance', ...USUAL },
  { id: 3, name: 'Deliveries', scene: 'dock', clip: 'dock', ...USUAL },
  { id: 4, name: 'Specimen Store', scene: 'aisle', clip: 'aisle', ...USUAL },
  { id: 5, name: 'Laboratory', scene: 'workshop', recordsOnMotion: true, ...USUAL },
];

/**
 * For searches: some hours and a half away from whoever tries it, with copies in the cloud archive that fill the gaps
 * of its recordings. The users are those of North Gate, so that one log-in does for both.
 */
export const fieldStation = (): Recorder => {
  const minutesHere = -new Date().getTimezoneOffset();
  const { userGroups, users } = northGate();
  return {
    id: 7,
    name: 'Field Station',
    needsLogin: true,
    firstSession: 0x7a,
    address: '10.70.0.11',
    port: 22609,
    macAddress: '00-16-3E-70-00-11',
    daysRecorded: 5,
    gaps: [{ every: 2 * HOUR, last: HOUR / 4 }],
    minutesEastOfGreenwich: minutesHere + (minutesHere > 0 ? -AWAY : AWAY),
    system: system('SN-0711'),
    lastChange: daysAgo(12, '11:30:00'),
    passthrough: strangers(),
    userGroups,
    users,
    cameras,
    copiesTo: ['cloud'],
    audioDevices: [
      {
        id: 1,
        name: 'Laboratory',
        enabled: true,
        input: true,
        output: false,
        format: audioDeviceNativeFormatTypes.pcm,
        frequency: 8000,
        isSearchOnly: false,
      },
    ],
    triggers: [],
    ...unfurnished(),
  };
};
