import { askAs, getWish } from '@brinmoor/chain/wish';
import { Trigger } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { isRefusal } from '../request/answers';
import { ask, type Callback } from '../request/call';
import { withQuery } from '../request/Request';
import { flagOf, idOf, listOf, needed, numberOf, recordOf, type Sent } from '../request/reading';
import type { Server } from '../Server';
import { Camera, Map as RecorderMap } from '../video';
import { LONGEST_QUERY } from './itemQuery';
import { askInParts } from './statusInParts';
import { Status, StatusCameraItem, StatusMapItem, StatusTriggerItem } from './statusRecords';

const videoStatusRecord = recordOf({
  id: needed(idOf),
  status: needed(recordOf({ motion: flagOf, loss: flagOf })),
});

/** Any of the lists may be missing. */
const statusRecord = recordOf({
  camera: listOf(videoStatusRecord),
  trigger: listOf(recordOf({ id: needed(idOf), status: needed(recordOf({ state: numberOf })) })),
  map: listOf(videoStatusRecord),
});

type Kind = 'camera' | 'trigger' | 'map';

/** What an address names: "camera=7" and its like, with the items themselves. */
type NamedItems = ReadonlyMap<string, object>;

const nameOf = (kind: Kind, id: ItemId) => `${kind}=${encodeURIComponent(id)}`;

/** Each item once, in their order. Whatever has no status is left out. */
function nameItems(items: readonly object[]): NamedItems {
  const named = new Map<string, object>();
  const add = (kind: Kind, item: { id: ItemId }) => {
    const name = nameOf(kind, item.id);
    if (item.id !== '' && !named.has(name)) named.set(name, item);
  };
  for (const item of items) {
    if (item instanceof Camera) add('camera', item);
    else if (item instanceof Trigger) add('trigger', item);
    else if (item instanceof RecorderMap) add('map', item);
  }
  return named;
}

/**
 * Those that have refused a question, with their session. From then on it is divided, so that one deleted camera costs only its own
 * status. Once a session has ended, it refuses everything, which says nothing of the next one.
 */
const refusing = new WeakMap<Server, string>();

/** Asks for each item once, whatever their number. What the recorder doesn't know, or is late to tell, is missing in the answer. */
export function getStatus(server: Server, callback: Callback<[Status]>, items: readonly object[]): void {
  const named = nameItems(items);
  const names = [...named.keys()];
  if (names.length === 0) {
    callback(new ResponseStatus(true), new Status(server));
    return;
  }
  const wish = getWish();
  const send: SendPart = (part, take, signal) =>
    askAs(wish, () => askTogether(server, part, named, take, signal));
  const askForAll = async () => callback(...(await askInParts(server, names, send)));
  if (names.join('&').length > LONGEST_QUERY || refusing.get(server) === server.sessionId) {
    void askForAll();
    return;
  }
  send(names, (status, ...results) => {
    if (!isRefusal(status) || names.length === 1) return callback(status, ...results);
    refusing.set(server, server.sessionId);
    void askForAll();
  });
}

/** Asks for some of the items, by their names. */
export type SendPart = (names: readonly string[], callback: Callback<[Status]>, signal?: AbortSignal) => void;

function askTogether(
  server: Server,
  names: readonly string[],
  items: NamedItems,
  callback: Callback<[Status]>,
  signal?: AbortSignal,
): void {
  // The name says of which kind an item is.
  const find = <Item>(kind: Kind, id: ItemId) => items.get(nameOf(kind, id)) as Item | undefined;
  const read = (reply: Sent): [Status] => {
    const { camera, trigger, map } = needed(statusRecord)(reply);
    return [
      new Status(
        server,
        camera?.map(({ id, status }) => new StatusCameraItem(find('camera', id), status.motion, status.loss)),
        trigger?.map(({ id, status }) => new StatusTriggerItem(find('trigger', id), status.state)),
        map?.map(({ id, status }) => new StatusMapItem(find('map', id), status.motion, status.loss)),
      ),
    ];
  };
  const path = withQuery(urls.status, names.join('&'));
  ask(server.service, { path, data: { s: server.sessionId }, signal }, callback, read);
}
