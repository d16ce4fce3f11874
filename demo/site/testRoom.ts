import { accountTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { frameRateOfTraits, type H264Trait } from '../clips/h264Traits';
import type { SceneName } from '../pictures/scenes';
import { cameras as depotCameras } from './depot/cameras';
import type { Camera, Recorder, RecorderOptions } from './records';
import { system } from './systems';
import { daysAgo } from './times';
import { unfurnished } from './unfurnished';
import { administrators, operators, powerUsers } from './userGroups';

const scenes: readonly SceneName[] = [...new Set(depotCameras.map(({ scene }) => scene))];

const camerasWith = (h264Traits: readonly H264Trait[]) =>
  scenes.map(
    (scene, index): Camera => ({
      id: index + 1,
      name: `Camera ${index + 1}`,
      scene,
      clip: index % 2 === 0 ? 'numberedBaseline' : 'numberedHigh',
      h264Traits,
      width: 640,
      height: 360,
      frameRate: frameRateOfTraits(h264Traits),
      isNumbered: true,
    }),
  );

/** For whoever works on video: open to anyone, with a camera for each scene, all alike and all numbered. */
export const testRoom = ({ h264 }: RecorderOptions): Recorder => ({
  id: 20,
  name: 'Test Room',
  needsLogin: false,
  firstSession: 0x4a,
  address: '10.40.0.11',
  port: 22609,
  macAddress: '00-16-3E-40-00-11',
  daysRecorded: 7,
  gaps: { every: 10 * 60_000, last: 10_000 },
  minutesEastOfGreenwich: 0,
  system: system('SN-2020', { model: 'NVR-16' }),
  lastChange: daysAgo(30, '09:00:00'),
  passthrough: { ...administrators(), name: 'Passthrough' },
  userGroups: [administrators(), powerUsers(), operators()],
  users: [
    { name: 'tester', password: 'pattern', groupName: 'Administrators', accountType: accountTypes.local },
    { name: 'keeper', password: 'lens', groupName: 'Power Users', accountType: accountTypes.local },
    { name: 'watcher', password: 'screen', groupName: 'Operators', accountType: accountTypes.local },
  ],
  cameras: camerasWith(h264),
  copiesTo: ['cloud'],
  audioDevices: [],
  triggers: [],
  ...unfurnished(),
});
