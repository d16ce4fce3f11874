import {
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
} from '../../../www/scripts/api-v2/head/eventTypes';
import type { Link, Profile } from '../incidents';
import type { Trigger } from '../records';
import { buildings, cameraAt } from './cameras';

/** Each building has a soft trigger for each of these, and the camera at that place shows who is there. */
const posts: [name: string, place: string][] = [
  ['Doorbell', 'Entrance'],
  ['Help Point', 'Reception'],
  ['Lift Alarm', 'Ground Floor'],
  ['Delivery Bell', 'Delivery'],
  ['Barrier', 'Gate'],
  ['Car Park Intercom', 'Visitors Parking'],
  ['Canteen Hatch', 'Canteen'],
];

const all = buildings.flatMap((name, building) =>
  posts.map(([post, place], index) => ({
    id: building * posts.length + index + 1,
    name: `${name} ${post}`,
    camera: cameraAt(building, place),
  })),
);

export const triggers: Trigger[] = all.map(({ id, name }) => ({ id, name }));

/** A place for every third campus, each with a scene of its own as far as there are some, so that not all move at once. */
const watchedPlaces = [
  'Staircase',
  'Post Room',
  'Workshop',
  'Server Room',
  'Staff Parking',
  'Canteen',
  'Yard',
  'Roof',
];

const pickWatched = (index: number) => watchedPlaces[index % watchedPlaces.length] ?? 'Yard';

/**
 * One part of the profile that all campuses share: whoever calls for somebody is shown. Every third campus also has a
 * camera watched, which makes some 500 events a day.
 */
export function calls(earlier: number): Profile {
  const link = (id: number, type: number, source: number, camera: number, message: string): Link => ({
    guid: `c3a7e5d1-90b4-4f26-${hex(0x8000 + earlier, 4)}-${hex(id, 12)}`,
    priority: 3,
    confirm: false,
    timeout: 15,
    message,
    source: { id: `${source}`, type, extra: '', any: false },
    target: { value: `${camera}`, type: EventMonitorLinkTargetTypes.Video, extra: '', folders: [] },
  });
  const { SoftTrigger, VideoMotion } = EventMonitorLinkSourceTypes;
  const events = all.map(({ id, name, camera }) => link(id, SoftTrigger, id, camera, name));
  if (earlier % 3 === 1) {
    const watched = pickWatched((earlier - 1) / 3);
    const camera = cameraAt(1, watched);
    events.push(link(0, VideoMotion, camera, camera, `Motion: ${watched}`));
  }
  return {
    name: 'Calls',
    description: 'Shows whoever calls for somebody.',
    type: EventMonitorProfileTypes.Video,
    showEventsList: true,
    showNewestEvent: true,
    events,
  };
}

const hex = (number: number, digits: number) => number.toString(16).padStart(digits, '0');
