import {
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
} from '../../../www/scripts/api-v2/head/eventTypes';
import { DAY_WATCH } from '../depot/eventProfiles';
import type { Profile } from '../incidents';
import { northGate } from '../northGate';
import type { Recorder, RecorderOptions } from '../records';
import { GIGABYTE, system } from '../systems';
import { daysAgo } from '../times';
import { unfurnished } from '../unfurnished';
import { administrators } from '../userGroups';
import { calls, triggers } from './calls';
import { cameras } from './cameras';
import { views } from './views';

/** The recorder beside it, and the soft trigger there. */
const WAREHOUSE = { id: 12, doorOpener: 3 };

/** Belongs with the profile of this name at the depot: someone at the warehouse calls up a camera of the campus. */
const dayWatch = (): Profile => ({
  ...DAY_WATCH,
  events: [
    {
      guid: '60d1fa8c-27be-4593-8c4e-f5a9037be216',
      priority: 2,
      confirm: false,
      timeout: 15,
      message: 'Someone at the warehouse has a delivery for the campus',
      source: {
        recorder: WAREHOUSE.id,
        id: `${WAREHOUSE.doorOpener}`,
        type: EventMonitorLinkSourceTypes.SoftTrigger,
        extra: '',
        any: false,
      },
      target: { value: '60', type: EventMonitorLinkTargetTypes.Video, extra: '', folders: [] },
    },
  ],
});

/**
 * A hundred cameras, open to anyone. Every other one of several has copies elsewhere. The users are those of North
 * Gate, so that one log-in does for both. Sixty of them make the largest site that clients must cope with: some 5,000
 * cameras, 2,000 soft triggers, 500 views, a profile of 2,000 event links, and 10,000 events a day.
 */
export const campus = ({ earlier }: RecorderOptions): Recorder => ({
  id: 30,
  name: 'Campus',
  needsLogin: false,
  reports: earlier === 0 ? 'nothing' : undefined,
  firstSession: 0x6a,
  address: '10.60.0.11',
  port: 22609,
  macAddress: '00-16-3E-60-00-11',
  daysRecorded: 30,
  minutesEastOfGreenwich: -new Date().getTimezoneOffset(),
  system: system('SN-3030', { model: 'NVR-128', totalMemory: 64 * GIGABYTE }),
  lastChange: daysAgo(9, '14:05:00'),
  passthrough: { ...administrators(), name: 'Passthrough' },
  userGroups: northGate().userGroups,
  users: northGate().users,
  cameras,
  copiesTo: earlier % 2 === 0 ? ['cloud', 'share'] : [],
  audioDevices: [],
  triggers,
  ...unfurnished(),
  views: views(earlier),
  profiles: [...(earlier === 0 ? [dayWatch()] : []), calls(earlier)],
});
