import { audioDeviceNativeFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { accountTypes } from '../../www/scripts/api-v2/head/permissionTables';
import type { Recorder } from './records';
import { GIGABYTE, system } from './systems';
import { daysAgo } from './times';
import { unfurnished } from './unfurnished';
import { administrators, operators, strangers } from './userGroups';

/** An aged recorder whose credentials the web service keeps: one click logs in. */
export const oldMill = (): Recorder => ({
  id: 3,
  name: 'Old Mill',
  needsLogin: true,
  storedUser: 'miller',
  reports: 'flags',
  firstSession: 0x3f,
  address: '10.30.0.11',
  port: 22609,
  macAddress: '00-16-3E-30-00-11',
  daysRecorded: 5,
  minutesEastOfGreenwich: 0,
  system: system('SN-0307', { version: '6.4.1', model: 'NVR-4', totalMemory: 2 * GIGABYTE, isUtf8: false }),
  lastChange: daysAgo(300, '08:00:00'),
  passthrough: strangers(),
  userGroups: [administrators(), operators()],
  users: [
    { name: 'miller', password: 'grist', groupName: 'Operators', accountType: accountTypes.local },
    { name: 'admin', password: 'grindstone', groupName: 'Administrators', accountType: accountTypes.local },
  ],
  cameras: [
    { id: 257, name: 'Mill Race', scene: 'yard', width: 704, height: 576, frameRate: 6, quality: 5 },
    { id: 513, name: 'Archive Room', scene: 'corridor', width: 704, height: 576, frameRate: 6, quality: 5 },
  ],
  audioDevices: [
    {
      id: 1,
      name: 'Mill Race',
      enabled: true,
      input: true,
      output: false,
      format: audioDeviceNativeFormatTypes.g726,
      frequency: 8000,
      isSearchOnly: false,
    },
  ],
  triggers: [{ id: 1, name: 'Sluice Gate' }],
  ...unfurnished(),
});
