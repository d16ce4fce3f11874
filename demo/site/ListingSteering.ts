import type { Id } from '../Id';
import type { RecorderName } from '../steering';

/** What a recorder lists under names. The sensors are those of all its security devices, and doors are among them. */
export type ListName =
  | 'cameras'
  | 'audioDevices'
  | 'triggers'
  | 'views'
  | 'tours'
  | 'maps'
  | 'groups'
  | 'profiles'
  | 'securityDevices'
  | 'sensors';

/**
 * What others do to the site while clients are open. Clients hear of it with the next list. What refers to something by its
 * name, as tours do to views, loses it with that name.
 */
export type ListingSteering = {
  /**
   * Has the web service connect to one more recorder, and gives its id. A recorder that was removed comes back first, with
   * all that was changed on it.
   */
  addRecorder(name: RecorderName): number;
  /** Has the web service forget a recorder: it isn't listed any more, and whoever uses it is refused. */
  removeRecorder(recorder: Id): void;
  renameRecorder(recorder: Id, name: string): void;
  /** Adds a copy of an item under a name of its own; of the first in the list, unless told otherwise. */
  addItem(recorder: Id, list: ListName, name: string, like?: string): void;
  /** Gives an item other values, such as `{ name: 'Hall' }`. They are members of its type in `records.ts`. */
  changeItem(recorder: Id, list: ListName, name: string, changes: Readonly<Record<string, unknown>>): void;
  /** A camera goes with its device, and so with all that comes from that. */
  deleteItem(recorder: Id, list: ListName, name: string): void;
};
