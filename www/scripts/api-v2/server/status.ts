import { Trigger } from '../events';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback } from '../request/call';
import { flagOf, idOf, listOf, needed, numberOf, recordOf, type Sent } from '../request/reading';
import type { Server } from '../Server';
import { Camera, Map as RecorderMap } from '../video';
import { indexById } from './find';
import { withItems } from './itemQuery';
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

export function getStatus(server: Server, callback: Callback<[Status]>, items: readonly object[]): void {
  if (items.length === 0) {
    callback(new ResponseStatus(true), new Status(server));
    return;
  }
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
  const path = withItems(urls.status, items, { camera: Camera, trigger: Trigger, map: RecorderMap });
  ask(server.service, { path, data: { s: server.sessionId } }, callback, read, { tellsRefusal: true });
}
