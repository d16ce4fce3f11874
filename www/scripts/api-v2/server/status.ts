import { Trigger } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import { Camera, Map as RecorderMap } from '../video';
import { findById } from './find';
import { withItems } from './itemQuery';
import { Status, StatusCameraItem, StatusMapItem, StatusTriggerItem } from './statusRecords';

type VideoStatusReply = { id: ItemId; status: { motion?: boolean; loss?: boolean } };

type StatusReply = {
  camera?: VideoStatusReply[];
  trigger?: { id: ItemId; status: { state?: number } }[];
  map?: VideoStatusReply[];
};

export function getStatus(server: Server, callback: Callback<[Status]>, items: readonly object[]): void {
  if (items.length === 0) {
    callback(new ResponseStatus(true), new Status(server));
    return;
  }
  const cameras = items.filter((item) => item instanceof Camera);
  const triggers = items.filter((item) => item instanceof Trigger);
  const maps = items.filter((item) => item instanceof RecorderMap);
  const read = ({ camera, trigger, map }: StatusReply): [Status] => [
    new Status(
      server,
      listOf(camera).map(
        ({ id, status }) => new StatusCameraItem(findById(cameras, id), status.motion, status.loss),
      ),
      listOf(trigger).map(({ id, status }) => new StatusTriggerItem(findById(triggers, id), status.state)),
      listOf(map).map(({ id, status }) => new StatusMapItem(findById(maps, id), status.motion, status.loss)),
    ),
  ];
  const path = withItems(urls.status, items, { camera: Camera, trigger: Trigger, map: RecorderMap });
  call(server.service, { path, data: { s: server.sessionId } }, callback, read);
}
