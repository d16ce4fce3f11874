import { askAs, getWish } from '@brinmoor/chain/wish';
import { Trigger } from '../events';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { isRefusal } from '../request/answers';
import { ask, type Callback } from '../request/call';
import { flagOf, idOf, listOf, needed, numberOf, recordOf, type Sent } from '../request/reading';
import type { Server } from '../Server';
import { Camera, Map as RecorderMap } from '../video';
import { indexById } from './find';
import { LONGEST_QUERY, withItems } from './itemQuery';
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

const kinds = { camera: Camera, trigger: Trigger, map: RecorderMap };

const loadParts = () => import('./statusInParts');

/** Those that have refused a question. From then on it is divided, so that one deleted camera costs only its own status. */
const refusing = new WeakSet<Server>();

/** Asks for each item once, whatever their number. What the recorder doesn't know, or is late to tell, is missing in the answer. */
export function getStatus(server: Server, callback: Callback<[Status]>, items: readonly object[]): void {
  const named = new Map<string, object>();
  for (const item of items) {
    const name = withItems('', [item], kinds);
    if (name && !named.has(name)) named.set(name, item);
  }
  if (named.size === 0) {
    callback(new ResponseStatus(true), new Status(server));
    return;
  }
  const wish = getWish();
  const askInParts = async (failed = new ResponseStatus()) => {
    const answer: readonly [ResponseStatus, Status?] = await loadParts()
      .then((parts) =>
        parts.askInParts(server, named, (part, take, signal) =>
          askAs(wish, () => askTogether(server, part, take, signal)),
        ),
      )
      .catch(() => [failed]);
    callback(...answer);
  };
  const isLong = [...named.keys()].join('').length > LONGEST_QUERY;
  if (isLong || refusing.has(server)) {
    void askInParts();
    return;
  }
  askTogether(server, [...named.values()], (status, ...results) => {
    if (!isRefusal(status) || named.size === 1) return callback(status, ...results);
    refusing.add(server);
    void askInParts(status);
  });
}

function askTogether(
  server: Server,
  items: readonly object[],
  callback: Callback<[Status]>,
  signal?: AbortSignal,
): void {
  const findCamera = indexById(items.filter((item) => item instanceof Camera));
  const findTrigger = indexById(items.filter((item) => item instanceof Trigger));
  const findMap = indexById(items.filter((item) => item instanceof RecorderMap));
  const read = (reply: Sent): [Status] => {
    const { camera, trigger, map } = needed(statusRecord)(reply);
    return [
      new Status(
        server,
        camera?.map(({ id, status }) => new StatusCameraItem(findCamera(id), status.motion, status.loss)),
        trigger?.map(({ id, status }) => new StatusTriggerItem(findTrigger(id), status.state)),
        map?.map(({ id, status }) => new StatusMapItem(findMap(id), status.motion, status.loss)),
      ),
    ];
  };
  const request = { path: withItems(urls.status, items, kinds), data: { s: server.sessionId }, signal };
  ask(server.service, request, callback, read);
}
