import {
  EventItemType,
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
  EventType,
  eventMetadataValueType,
} from '../../../www/scripts/api-v2/head/eventTypes';
import { bookmarkItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import type { AnalyticRule, Bookmark, Case, Profile, RecorderEvent } from '../incidents';
import { daysAgo } from '../times';
import { audioIds, triggerIds } from './audioAndTriggers';
import { cameraIds } from './cameras';

const fence = 'a3f0c2d8-51c7-4f0e-9a63-2d7b8e4c1f05';

export const cases = (): Case[] => [
  { guid: fence, name: 'Damaged fence', description: 'Someone drove into the fence beside the main gate.' },
  { guid: '7c1e9b40-0d2a-4b8f-8e57-90a6f3d2c418', name: 'Missing pallet', description: '' },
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
        priority: 8,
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
];

const boxes = { key: 'BoundingBox', valueType: eventMetadataValueType.wkt };

export const analyticRules: AnalyticRule[] = [
  { id: 1, name: 'Person in the yard', camera: cameraIds.yard, color: '#D77A00', metadata: [boxes] },
  {
    id: 2,
    name: 'Vehicle waits at the gate',
    camera: cameraIds.mainGate,
    color: '#FF0000',
    metadata: [boxes, { key: 'Seconds', valueType: eventMetadataValueType.number }],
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
