/*
 * Adds, renames, changes and deletes recorders and the items of their lists while the site is in
 * use. A change to a recorder's name or items begins with `startChange`, which finds the recorder
 * and notes the time. For items, `listWith` then picks the list and `findItem` the item in it, or
 * throws. Cameras are added and deleted by functions of their own, while other lists are altered
 * in place.
 */
import { randomUUID } from 'node:crypto';
import { endVideo } from '../endVideo';
import { addCamera, deleteCamera } from '../ipDevices';
import type { Site } from '../Site';
import type { Id } from '../steering';
import type { Profile } from './incidents';
import type { ListingSteering, ListName } from './ListingSteering';
import { createRecorder } from './recorders';
import type { Camera, Recorder } from './records';

/** Some are known by a number, others by a number that is text, and the rest by their names alone. */
type Item = { name: string; id?: Id; sensorId?: number };

export const steerListings = (site: Site): ListingSteering => {
  /** Clients can ask when the configuration has last changed. */
  const startChange = (id: Id): Recorder => {
    const recorder = site.findRecorder(id);
    recorder.lastChange = new Date();
    return recorder;
  };

  return {
    addRecorder(name) {
      const isConnected = ({ id }: Recorder) => site.recorders.some((other) => other.id === id);
      // Counts up until the new recorder has an id that no connected one has. With North Gate
      // connected as 1, `earlier` 0 gives 1 again and is passed over, and `earlier` 1 gives 101.
      for (let earlier = 0; ; earlier++) {
        const recorder = createRecorder(name, { earlier, h264: [] });
        if (isConnected(recorder)) continue;
        site.configuration.connections.install(recorder);
        return recorder.id;
      }
    },
    removeRecorder(recorder) {
      // Connections go by the id as text, hence the template around the number.
      site.configuration.connections.delete(`${site.findRecorder(recorder).id}`);
    },
    renameRecorder(recorder, name) {
      startChange(recorder).name = name;
    },
    addItem(id, list, name, like) {
      const recorder = startChange(id);
      const items = listWith(recorder, list, like);
      // A deep copy, so that later changes inside the new item don't reach the one it was made
      // from. `name` stands last to replace the copied name.
      const copy = { ...structuredClone(findItem(items, like)), name };
      if (list === 'cameras') addCamera(recorder, copy as Camera);
      else items.push(withOwnIds(copy, items));
    },
    changeItem(recorder, list, name, changes) {
      Object.assign(findItem(listWith(startChange(recorder), list, name), name), changes);
    },
    deleteItem(id, list, name) {
      const recorder = startChange(id);
      const items = listWith(recorder, list, name);
      const item = findItem(items, name);
      // The camera is deleted before any video ends, since arguments are evaluated before the
      // call; `endVideo` works with what the deletion returns.
      if (list === 'cameras') endVideo(site, recorder, deleteCamera(recorder, item as Camera));
      else items.splice(items.indexOf(item), 1);
    },
  };
};

/** The list that holds an item, since each security device has sensors of its own. */
function listWith(recorder: Recorder, list: ListName, name: string | undefined): Item[] {
  if (list !== 'sensors') return recorder[list];
  const lists = recorder.securityDevices.map(({ sensors }) => sensors);
  // Without a name, each sensor is compared with itself, so the first device that has any sensors
  // is taken. If none fits, the list is empty and `findItem` throws.
  return lists.find((sensors) => sensors.some((sensor) => sensor.name === (name ?? sensor.name))) ?? [];
}

function findItem(items: readonly Item[], name: string | undefined): Item {
  const item = items.find((listed) => listed.name === (name ?? listed.name));
  if (!item) throw new Error(`There is no ${name ?? 'item to copy'}.`);
  return item;
}

function withOwnIds(copy: Item, items: readonly Item[]): Item {
  // One above the highest number in the list: ids '1' to '4' give 5, which becomes '5' where ids
  // are text. A `sensorId` goes before an `id`. Where items have names alone this is NaN, and the
  // lines below don't use it.
  const unused = Math.max(...items.map(({ id, sensorId = id }) => Number(sensorId))) + 1;
  if (copy.sensorId !== undefined) return { ...copy, sensorId: unused };
  if (copy.id !== undefined) return { ...copy, id: typeof copy.id === 'string' ? `${unused}` : unused };
  if (!('events' in copy)) return copy;
  const { events } = copy as Profile;
  // Each link gets a new guid, so that the copied profile shares none with the original.
  return { ...copy, events: events.map((link) => ({ ...link, guid: randomUUID() })) } as Profile;
}
