import type { Id } from './Id';
import type { Site } from './Site';
import type { Camera } from './site/records';

/** One of the things of a recorder, where a test names it. */
export function findDevice<Device extends { id: Id }>(devices: readonly Device[], id: Id): Device {
  const device = devices.find((listed) => `${listed.id}` === `${id}`);
  if (!device) throw new Error(`There is no device ${id}.`);
  return device;
}

export const findCameraOn = (site: Site, recorder: Id, id: Id): Camera =>
  findDevice(site.findRecorder(recorder).cameras, id);
