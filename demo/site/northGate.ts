/*
 * Builds one complete recorder as a plain object, whose parts refer to each other by id or by
 * name. Each call makes new arrays and dates, so a change to one recorder doesn't reach the next;
 * `fieldStation` calls it too, just for the users and their groups. Cameras, microphone and
 * trigger go by the id constants, but users point to their group by name, and so do the tour and
 * the event profile to the view. Those names must change together: the tour joins folder and view
 * name with a line break, while the profile's target keeps them apart. The moments written out
 * here are fixed in UTC, not counted back from today, so tests meet the same ones on any day.
 */
import {
  EventItemType,
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
  EventType,
  eventMetadataValueType,
} from '../../www/scripts/api-v2/head/eventTypes';
import { bookmarkItemTypes, groupIconTypes, mapItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { audioDeviceNativeFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { accountTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { securityIntegrationsAuthType } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { placeOn } from '../pictures/plans/extents';
import { grid } from './layouts';
import type { Recorder } from './records';
import { securityDevice, sensor } from './securityDevices';
import { system } from './systems';
import { administrators, operators, powerUsers, strangers, watchers } from './userGroups';

/**
 * Stands wherever the recorder refers to this camera: in the list that `watchers` gets for the
 * Guards, and in the view, the map, the group, the bookmark, the analytic rule and the event. A
 * panel of the view holds the bare number for a camera but an object for a map, and the null
 * brings the panels to four, as many as `grid(2, 2)` has slots. The profile's link wants the id of
 * its source as text, so there the number becomes '771'.
 */
const FRONT_DOOR = 771;
/**
 * This camera also has `idParts`, which are listed in place of the id and from which clients make
 * it, so a new number here needs matching parts. It alone of the two has a clip and so offers
 * H.264; the front door moves mechanically and is left with JPEG. Its width and height must stay
 * those of the `dock` clip, 1280 by 720, because a test of the recorders compares them.
 */
const BACK_DOOR = 1027;
/**
 * Shared by the audio device and the view's `microphone`. It may equal `DOOR_OPENER`, since ids
 * have to be unique only among things of one kind.
 */
const LOBBY_MICROPHONE = 3;
/**
 * On the map, the type `softTrigger` tells this 3 from that of another kind, so an item needs the
 * right type as well as the id. `placeOn` must get the plan that the map itself names, here
 * `gatehouse`.
 */
const DOOR_OPENER = 3;

/**
 * A small recorder that wants a user name and a password. Tests name what it holds, so add to it as you like but
 * change nothing. `operator` may watch everything; `guard` only the front door, live; `keeper` sets up
 * cameras.
 */
export const northGate = (): Recorder => ({
  id: 1,
  name: 'North Gate',
  needsLogin: true,
  firstSession: 0x1f,
  address: '10.0.0.11',
  port: 22609,
  macAddress: '00-16-3E-10-00-11',
  daysRecorded: 12,
  minutesEastOfGreenwich: 60,
  system: system('SN-1001'),
  lastChange: new Date('2024-03-05T07:08:09Z'),
  passthrough: strangers(),
  userGroups: [administrators(), operators(), powerUsers(), watchers('Guards', 'g-1', [FRONT_DOOR])],
  users: [
    { name: 'operator', password: 'pä ss&1', groupName: 'Operators', accountType: accountTypes.local },
    { name: 'guard', password: 'door', groupName: 'Guards', accountType: accountTypes.local },
    { name: 'admin', password: 'gate', groupName: 'Administrators', accountType: accountTypes.local },
    { name: 'keeper', password: 'läns "2" \\', groupName: 'Power Users', accountType: accountTypes.local },
  ],
  cameras: [
    {
      id: FRONT_DOOR,
      name: 'Front door',
      scene: 'lobby',
      ptz: true,
      width: 1920,
      height: 1080,
      frameRate: 15,
    },
    {
      id: BACK_DOOR,
      idParts: { p: 1, i: 2, d: 4 },
      name: 'Back door',
      scene: 'dock',
      clip: 'dock',
      width: 1280,
      height: 720,
      frameRate: 15,
    },
  ],
  audioDevices: [
    {
      id: LOBBY_MICROPHONE,
      name: 'Lobby mic',
      enabled: true,
      input: true,
      output: false,
      format: audioDeviceNativeFormatTypes.pcm,
      frequency: 8000,
      isSearchOnly: false,
    },
  ],
  triggers: [{ id: DOOR_OPENER, name: 'Door opener' }],
  views: [
    {
      id: 'v1',
      name: 'Entrance',
      folder: ['Site'],
      layout: grid(2, 2),
      panels: [FRONT_DOOR, BACK_DOOR, { map: 10 }, null],
      microphone: LOBBY_MICROPHONE,
    },
  ],
  tours: [
    { name: 'Round', description: '', folder: ['Night'], steps: [{ view: 'Site\nEntrance', seconds: 10 }] },
  ],
  maps: [
    {
      id: 10,
      name: 'Ground floor',
      description: '',
      plan: 'gatehouse',
      items: [
        {
          id: FRONT_DOOR,
          type: mapItemTypes.camera,
          shape: 'pin',
          rotation: 135,
          ...placeOn('gatehouse', 14, 12),
        },
        {
          id: BACK_DOOR,
          type: mapItemTypes.camera,
          shape: 'pin',
          rotation: 180,
          ...placeOn('gatehouse', 35, 10),
        },
        {
          id: DOOR_OPENER,
          type: mapItemTypes.softTrigger,
          shape: 'square',
          ...placeOn('gatehouse', 11.2, 20),
        },
      ],
    },
  ],
  groups: [
    {
      name: 'Doors',
      description: '',
      icon: groupIconTypes.none,
      items: [FRONT_DOOR, BACK_DOOR].map((id) => ({ id, type: mapItemTypes.camera })),
    },
  ],
  cases: [{ guid: 'c1', name: 'Break-in', description: '' }],
  bookmarks: [
    {
      guid: 'b1',
      name: 'Van',
      description: '',
      start: new Date('2024-03-05T07:08:09Z'),
      end: new Date('2024-03-05T07:09:09Z'),
      case: 'c1',
      items: [{ id: FRONT_DOOR, type: bookmarkItemTypes.camera }],
    },
  ],
  profiles: [
    {
      name: 'Night',
      description: '',
      type: EventMonitorProfileTypes.Video,
      showEventsList: true,
      showNewestEvent: false,
      events: [
        {
          guid: '6f1c0a52-9d3e-47b8-8a14-c2e5f7b09d31',
          priority: 5,
          confirm: true,
          timeout: 30,
          message: 'Door',
          source: {
            id: `${FRONT_DOOR}`,
            type: EventMonitorLinkSourceTypes.VideoMotion,
            extra: '',
            any: false,
          },
          target: { value: 'Entrance', type: EventMonitorLinkTargetTypes.View, extra: '', folders: ['Site'] },
        },
      ],
    },
  ],
  securityDevices: [
    securityDevice({
      id: 1,
      name: 'Main panel',
      host: '10.0.0.60',
      firmware: '2.1',
      serial: 'P-1',
      user: '',
      auth: securityIntegrationsAuthType.none,
      sensors: [sensor('lock', 1, 'Gate Lock')],
    }),
  ],
  serial: {
    uart: [
      {
        id: 1,
        name: 'Till',
        port: 'COM1',
        baudRate: 9600,
        dataBits: 8,
        stopBits: 1,
        parity: 0,
        flowControl: 0,
        maxLineLength: 80,
        lineEnding: '',
        timeout: 0,
        use: 1,
        profile: 1,
      },
    ],
    ip: [
      {
        id: 2,
        name: 'Gate',
        address: '10.0.0.61',
        type: 0,
        ipPort: 4001,
        remotePort: 0,
        maxLineLength: 80,
        lineEnding: '',
        timeout: 0,
        use: 1,
        profile: null,
      },
    ],
    profiles: [{ id: 1, name: 'Till', start: '', end: '' }],
  },
  analyticRules: [
    {
      id: 4,
      name: 'Loitering',
      camera: FRONT_DOOR,
      color: '#FF0000',
      metadata: [{ key: 'region', valueType: eventMetadataValueType.wkt }],
    },
  ],
  events: [
    {
      event: EventType.videoMotion,
      time: new Date('2024-03-05T07:08:09Z'),
      device: FRONT_DOOR,
      extra: { item: FRONT_DOOR, type: EventItemType.camera },
    },
  ],
});
