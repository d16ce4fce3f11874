import type { Trigger } from '../../api-v2/events/Trigger';
import type { Server } from '../../api-v2/Server';
import type { StatusCameraItem, StatusMapItem, StatusTriggerItem } from '../../api-v2/server/statusRecords';
import type { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';

export type WatchedItem = Camera | RecorderMap | Trigger;
export type ItemStatus = StatusCameraItem | StatusMapItem | StatusTriggerItem;

export type StatusWatchOptions = {
  /** What is to be watched at the moment: nothing while nobody can see it. */
  getItems: () => readonly WatchedItem[];
  /** Comes with the first status of each item, and with every change. Its `instance` is the very item. */
  onStatus: (status: ItemStatus) => void;
  /** A system has not answered twice in a row: nobody knows how its items are. */
  onUnknown: (server: Server) => void;
};

/** Knows how a set of items is: asks their systems, hears of motion, loss and soft triggers, and asks again now and then. */
export class StatusWatch {
  constructor(
    readonly options: StatusWatchOptions,
    readonly signal?: AbortSignal,
  ) {}

  /** Asks anew, once for all changes of one task: the items are others, or can be seen again. */
  refresh(): void {}

  /** The last known status of an item. */
  statusOf(_item: WatchedItem): ItemStatus | undefined {
    return undefined;
  }
}
