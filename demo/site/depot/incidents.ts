import {
  EventItemType,
  EventType,
  eventMetadataValueType,
} from '../../../www/scripts/api-v2/head/eventTypes';
import { bookmarkItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import type { AnalyticRule, Bookmark, Case, RecorderEvent } from '../incidents';
import { daysAgo } from '../times';
import { audioIds } from './audioAndTriggers';
import { cameraIds } from './cameras';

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
