import {
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
} from '../../../www/scripts/api-v2/head/eventTypes';
import { type Profile, sensorExtras } from '../incidents';
import { audioIds, triggerIds } from './audioAndTriggers';
import { cameraIds } from './cameras';
import { sensorIds } from './securityDevices';

const link = { confirm: false, timeout: 15, priority: 3 };

const source = (type: keyof typeof EventMonitorLinkSourceTypes, id: string | number, extra = '') => ({
  id: `${id}`,
  type: EventMonitorLinkSourceTypes[type],
  extra,
  any: false,
});

const motion = (camera: keyof typeof cameraIds) => source('VideoMotion', cameraIds[camera]);
const switchedOn = (trigger: keyof typeof triggerIds) => source('SoftTrigger', triggerIds[trigger]);
const unlocked = (lock: keyof typeof sensorIds) =>
  source('SecurityIntegration', sensorIds[lock], sensorExtras.alert);

const target = (
  type: keyof typeof EventMonitorLinkTargetTypes,
  value: string | number,
  ...folders: string[]
) => ({ value: `${value}`, type: EventMonitorLinkTargetTypes[type], extra: '', folders });

const nightWatch = (): Profile => ({
  name: 'Night Watch',
  description: 'Shows whoever moves outside.',
  type: EventMonitorProfileTypes.Video,
  showEventsList: true,
  showNewestEvent: true,
  events: [
    {
      ...link,
      guid: '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4',
      message: 'Motion at the main gate',
      source: motion('mainGate'),
      target: target('Video', cameraIds.mainGate),
    },
    {
      ...link,
      guid: 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162',
      priority: 1,
      confirm: true,
      message: 'The siren was switched on',
      source: switchedOn('siren'),
      target: target('View', 'Gates and Yard', 'Outside'),
    },
    {
      ...link,
      guid: 'f81a3c6d-05e7-42b9-b3d4-6c9e70a12f58',
      priority: 5,
      message: 'A camera has lost its picture',
      source: { ...source('VideoLoss', ''), any: true },
      target: target('Log', ''),
    },
  ],
});

const deliveries = (): Profile => ({
  name: 'Deliveries',
  description: '',
  type: EventMonitorProfileTypes.View,
  showEventsList: false,
  showNewestEvent: true,
  events: [
    {
      ...link,
      guid: '1d70b5c9-6e84-4f2a-8b13-a9f4e6d20c57',
      message: 'Someone is at the dock',
      source: motion('loadingDock'),
      target: target('View', 'Deliveries', 'Outside', 'Lorries'),
    },
  ],
});

/** Another recorder that has links for this profile gives it the same name, by which clients put the two together. */
export const DAY_WATCH = {
  name: 'Day Watch',
  description: 'Shows what you set off: soft triggers and yard gates.',
  type: EventMonitorProfileTypes.Video,
  showEventsList: true,
  showNewestEvent: true,
} satisfies Partial<Profile>;

/** Whatever an event can show or do, each set off by something that a newcomer can switch without a log-in. */
const dayWatch = (): Profile => ({
  ...DAY_WATCH,
  events: [
    {
      ...link,
      guid: '2f6a9c14-73d8-4e05-b1c7-98e0d45f3a26',
      timeout: 0,
      message: '',
      source: source('Default', ''),
      target: target('View', 'Hall', 'Inside'),
    },
    {
      ...link,
      guid: '83b1e7d0-4c2f-49a6-8d35-0f7a6be92c18',
      message: 'The yard lights are on',
      source: switchedOn('yardLights'),
      target: target('View', 'Gates and Yard', 'Outside'),
    },
    {
      ...link,
      guid: 'e5079a3b-d641-4f8c-a29e-61c8b3f07d54',
      message: 'Someone wants to come in',
      source: switchedOn('gate'),
      target: target('Video', cameraIds.mainGate),
    },
    {
      ...link,
      guid: '19c4f8e2-0b7d-4a53-96f1-d2e85a7c6b30',
      priority: 9,
      timeout: 0,
      message: 'The main gate was opened for a visitor',
      source: switchedOn('gate'),
      target: target('Log', ''),
    },
    {
      ...link,
      guid: '7ad35e06-928b-4c1f-b4e0-3f96c1d8a572',
      priority: 1,
      message: 'The siren was switched on',
      source: switchedOn('siren'),
      target: target('Sound', 'Chime.wav'),
    },
    {
      ...link,
      guid: 'b0e62d97-5f1a-4837-8c9d-a4715be3f068',
      timeout: 30,
      message: 'A delivery comes in through the dock',
      source: unlocked('dockDoor2Lock'),
      target: target('Tour', 'Deliveries and Hall'),
    },
    {
      ...link,
      guid: '4c8f01b7-e3a9-4d62-a750-c9d2f86e1b34',
      message: 'Listen to the yard: the main gate is unlocked',
      source: unlocked('mainGateLock'),
      target: target('Audio', audioIds.yard),
    },
    {
      ...link,
      guid: 'd93b7e45-16c0-4fa8-925b-8e07a3c4d6f1',
      message: 'Lunch comes in by the side gate',
      source: unlocked('sideGateLock'),
      target: { ...target('DigitalPreset', cameraIds.canteen), extra: '1' },
    },
  ],
});

export const profiles = (): Profile[] => [nightWatch(), deliveries(), dayWatch()];
