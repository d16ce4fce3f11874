import { accountTypes } from '../../../www/scripts/api-v2/head/permissionTables';
import type { Recorder } from '../records';
import { GIGABYTE, system } from '../systems';
import { daysAgo } from '../times';
import { administrators, operators, watchers } from '../userGroups';
import { groups, tours, views } from './arrangements';
import { audioDevices, triggers } from './audioAndTriggers';
import { cameraIds, cameras } from './cameras';
import { serial } from './connectedDevices';
import { profiles } from './eventProfiles';
import { analyticRules, bookmarks, cases, events } from './incidents';
import { ipDevices } from './ipDevices';
import { maps } from './maps';
import { securityDevices } from './securityDevices';

const usual = system('SN-2011', { model: 'NVR-16', totalMemory: 16 * GIGABYTE });

/** The site out of the box: a small logistics depot, open to anyone who reaches the web service. */
export const depot = (): Recorder => ({
  id: 2,
  name: 'Harbour Depot',
  needsLogin: false,
  firstSession: 0x2a,
  address: '10.20.0.11',
  port: 22609,
  macAddress: '00-16-3E-20-00-11',
  isThrottled: true,
  daysRecorded: 14,
  minutesEastOfGreenwich: -new Date().getTimezoneOffset(), // the site lies where the demo runs
  system: {
    ...usual,
    plugins: [
      ...usual.plugins,
      { name: 'Number Plates', filename: 'plates.so', version: '0.9', isOpen: false, openCode: 12 },
    ],
  },
  lastChange: daysAgo(3, '10:20:00'),
  passthrough: { ...administrators(), name: 'Passthrough' },
  userGroups: [
    administrators(),
    operators(),
    watchers('Gatekeepers', 'd-1', [cameraIds.mainGate, cameraIds.carPark]),
    { ...watchers('Contractors', 'd-2', [cameraIds.workshop]), managed: true },
  ],
  users: [
    { name: 'admin', password: 'harbour', groupName: 'Administrators', accountType: accountTypes.local },
    { name: 'frieda', password: 'tide table', groupName: 'Operators', accountType: accountTypes.ldap },
    {
      name: 'harald',
      password: 'low water',
      groupName: 'Operators',
      accountType: accountTypes.ldap,
      isOrphaned: true,
    },
    {
      name: 'security desk',
      password: 'night round',
      groupName: 'Operators',
      accountType: accountTypes.local,
      isManaged: true,
    },
    { name: 'ines', password: 'ferry', groupName: 'Gatekeepers', accountType: accountTypes.local },
    { name: 'piet', password: 'pilot boat', groupName: 'Gatekeepers', accountType: accountTypes.local },
    { name: 'crane service', password: 'hook', groupName: 'Contractors', accountType: accountTypes.local },
  ],
  cameras,
  ipDevices,
  copiesTo: ['cloud'],
  audioDevices,
  triggers: triggers(),
  views,
  tours,
  maps,
  groups,
  cases: cases(),
  bookmarks: bookmarks(),
  profiles: profiles(),
  securityDevices: securityDevices(),
  serial,
  analyticRules,
  events: events(),
});
