import {
  EventItemType,
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
  EventType,
  eventMetadataValueType,
} from '../../../www/scripts/api-v2/head/eventTypes';
import { bookmarkItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import {
  type AnalyticRule,
  type Bookmark,
  type Case,
  type Profile,
  type RecorderEvent,
  sensorExtras,
} from '../incidents';
import { daysAgo } from '../times';
import { audioIds, triggerIds } from './audioAndTriggers';
import { cameraIds } from './cameras';
import { sensorIds } from './securityDevices';

const fence = 'a3f0c2d8-51c7-4f0e-9a63-2d7b8e4c1f05';
const stranger = '5e2b8c71-a94d-4360-8f1e-b7c06d93e2a4';

export const cases = (): Case[] => [
  { guid: fence, name: 'Damaged fence', description: 'Someone drove into the fence beside the main gate.' },
  { guid: '7c1e9b40-0d2a-4b8f-8e57-90a6f3d2c418', name: 'Missing pallet', description: '' },
  { guid: stranger, name: 'Visitor without a badge', description: 'Walks around the offices.' },
];

export const bookmarks = (): Bookmark[] => [
  {
    guid: 'd5b7e610-3f94-4c2b-a1d8-6e0f7a95b231',
    name: 'Van at the gate',
    description: 'White van, waits for two minutes.',
    start: daysAgo(2, '16:42:10'),
    end: daysAgo(2, '16:44:30'),
    case: fence,
    items: [
      { id: cameraIds.mainGate, type: bookmarkItemTypes.camera },
      { id: audioIds.yard, type: bookmarkItemTypes.audio },
    ],
  },
  {
    guid: '0e8a4d73-b6c5-4192-8f3d-c47e2b1a9d60',
    name: 'Fence hit',
    description: '',
    start: daysAgo(2, '16:45:05'),
    end: daysAgo(2, '16:45:40'),
    case: fence,
    items: [{ id: cameraIds.carPark, type: bookmarkItemTypes.camera }],
  },
  {
    guid: '92f6c1b8-7a3e-4d05-b9e4-1f8d5c60a7e2',
    name: 'Late delivery',
    description: 'For the invoice',
    start: daysAgo(1, '19:12:00'),
    end: daysAgo(1, '19:31:00'),
    case: null,
    items: [{ id: cameraIds.loadingDock, type: bookmarkItemTypes.camera }],
  },
];

const link = { confirm: false, timeout: 15, priority: 3 };
const any = { extra: '', any: false };

const switchedOn = (trigger: keyof typeof triggerIds) => ({
  id: `${triggerIds[trigger]}`,
  type: EventMonitorLinkSourceTypes.SoftTrigger,
  ...any,
});

const unlocked = (sensor: keyof typeof sensorIds) => ({
  id: `${sensorIds[sensor]}`,
  type: EventMonitorLinkSourceTypes.SecurityIntegration,
  extra: sensorExtras.alert,
  any: false,
});

const shows = (
  type: keyof typeof EventMonitorLinkTargetTypes,
  value: string | number,
  ...folders: string[]
) => ({
  type: EventMonitorLinkTargetTypes[type],
  value: `${value}`,
  extra: '',
  folders,
});

/** Whatever an event can show or do, each set off by something that a newcomer can switch without a log-in. */
const dayWatch: Profile = {
  name: 'Day Watch',
  description: 'Shows what you set off: soft triggers and yard gates.',
  type: EventMonitorProfileTypes.Video,
  showEventsList: true,
  showNewestEvent: true,
  events: [
    {
      ...link,
      guid: '2f6a9c14-73d8-4e05-b1c7-98e0d45f3a26',
      timeout: 0,
      message: '',
      source: { id: '', type: EventMonitorLinkSourceTypes.Default, ...any },
      target: shows('View', 'Hall', 'Inside'),
    },
    {
      ...link,
      guid: '83b1e7d0-4c2f-49a6-8d35-0f7a6be92c18',
      message: 'The yard lights are on',
      source: switchedOn('yardLights'),
      target: shows('View', 'Gates and Yard', 'Outside'),
    },
    {
      ...link,
      guid: 'e5079a3b-d641-4f8c-a29e-61c8b3f07d54',
      message: 'Someone wants to come in',
      source: switchedOn('gate'),
      target: shows('Video', cameraIds.mainGate),
    },
    {
      ...link,
      guid: '19c4f8e2-0b7d-4a53-96f1-d2e85a7c6b30',
      priority: 9,
      timeout: 0,
      message: 'The main gate was opened for a visitor',
      source: switchedOn('gate'),
      target: shows('Log', ''),
    },
    {
      ...link,
      guid: '7ad35e06-928b-4c1f-b4e0-3f96c1d8a572',
      priority: 1,
      message: 'The siren was switched on',
      source: switchedOn('siren'),
      target: shows('Sound', 'Chime.wav'),
    },
    {
      ...link,
      guid: 'b0e62d97-5f1a-4837-8c9d-a4715be3f068',
      timeout: 30,
      message: 'A delivery comes in through the dock',
      source: unlocked('dockDoor2Lock'),
      target: shows('Tour', 'Deliveries and Hall'),
    },
    {
      ...link,
      guid: '4c8f01b7-e3a9-4d62-a750-c9d2f86e1b34',
      message: 'Listen to the yard: the main gate is unlocked',
      source: unlocked('mainGateLock'),
      target: shows('Audio', audioIds.yard),
    },
    {
      ...link,
      guid: 'd93b7e45-16c0-4fa8-925b-8e07a3c4d6f1',
      message: 'Lunch comes in by the side gate',
      source: unlocked('sideGateLock'),
      target: { ...shows('DigitalPreset', cameraIds.canteen), extra: '1' },
    },
  ],
};

export const profiles = (): Profile[] => [
  {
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
        source: { id: `${cameraIds.mainGate}`, type: EventMonitorLinkSourceTypes.VideoMotion, ...any },
        target: {
          value: `${cameraIds.mainGate}`,
          type: EventMonitorLinkTargetTypes.Video,
          extra: '',
          folders: [],
        },
      },
      {
        ...link,
        guid: 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162',
        priority: 1,
        confirm: true,
        message: 'The siren was switched on',
        source: { id: `${triggerIds.siren}`, type: EventMonitorLinkSourceTypes.SoftTrigger, ...any },
        target: {
          value: 'Gates and Yard',
          type: EventMonitorLinkTargetTypes.View,
          extra: '',
          folders: ['Outside'],
        },
      },
    ],
  },
  {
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
        source: { id: `${cameraIds.loadingDock}`, type: EventMonitorLinkSourceTypes.VideoMotion, ...any },
        target: {
          value: 'Deliveries',
          type: EventMonitorLinkTargetTypes.View,
          extra: '',
          folders: ['Outside', 'Lorries'],
        },
      },
    ],
  },
  structuredClone(dayWatch),
];

const outline = { key: 'BoundingBox', valueType: eventMetadataValueType.wkt };
const text = (key: string, value: string) => ({ key, valueType: eventMetadataValueType.string, value });

export const analyticRules: AnalyticRule[] = [
  {
    id: 1,
    name: 'Person in the yard',
    camera: cameraIds.yard,
    color: '#D77A00',
    metadata: [outline, text('ObjectType', 'Person')],
  },
  {
    id: 2,
    name: 'Vehicle waits at the gate',
    camera: cameraIds.mainGate,
    looksFor: 'vehicle',
    color: '#FF0000',
    metadata: [outline, { key: 'Seconds', valueType: eventMetadataValueType.number, value: 3 }],
  },
  {
    id: 3,
    name: 'Known face in the corridor',
    camera: cameraIds.corridor,
    color: '#00A0D7',
    metadata: [outline, text('PersonKey', stranger)],
  },
  {
    id: 4,
    name: 'Engine noise in the yard',
    camera: cameraIds.yard,
    microphone: audioIds.yard,
    looksFor: 'vehicle',
    color: '#D77A00',
    metadata: [text('AlertType', 'Noise')],
  },
];

export const events = (): RecorderEvent[] => [
  { event: EventType.videoLoss, time: daysAgo(1, '05:51:27'), device: cameraIds.fuelStore },
  {
    event: EventType.analytics,
    time: daysAgo(1, '22:14:03'),
    device: cameraIds.mainGate,
    extra: { item: 2, type: EventItemType.analyticsRule },
  },
];
