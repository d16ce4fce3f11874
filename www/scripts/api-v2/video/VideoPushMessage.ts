import { administer } from '../admin/administer';
import { ViewSlotItemTypes } from '../head/itemTypes';
import { VideoPushMessageTypes, VideoPushStatuses } from '../head/mediaTypes';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { findById } from '../server/find';
import { AudioDevice } from './AudioDevice';
import { Camera } from './Camera';
import { RecorderMap } from './RecorderMap';
import { Tour, type TourFolder } from './Tour';
import type { VideoPushTarget } from './VideoPushTarget';
import { View } from './View';

/** A view, a tour, or a list of `VideoPushDisplaySettings`. */
export type VideoPushContent = View | Tour | readonly number[] | '';

/** What one client has another one show. */
export class VideoPushMessage {
  /** One of `VideoPushMessageTypes`. */
  type: number;
  /** Set once the message has been sent. */
  messageId = '';

  /**
   * @param target to whom it goes; for a received message, this client's own registration
   * @param sender the display name of whoever has sent it
   * @param tourFolders all folders among which that of a tour is found by its id
   */
  constructor(
    public target: VideoPushTarget | null = null,
    public sender = '',
    public content: VideoPushContent = '',
    public tourFolders: readonly TourFolder[] = [],
  ) {
    this.type = typeOf(content);
  }

  /**
   * How far the message has come. The status of a failure says whether the web service has refused, or nobody knows.
   *
   * @param timeout milliseconds after which the question is given up
   */
  getStatus(callback: Callback<[status: VideoPushMessageStatus]>, timeout?: number): void {
    administer(callback, (calls) => calls.getMessageStatus(this, callback, timeout));
  }

  /** The content as it is sent. */
  generateContent(): string {
    const { content } = this;
    if (content instanceof View) return JSON.stringify(describeView(content));
    if (content instanceof Tour) return JSON.stringify(describeTour(content, this.tourFolders));
    return JSON.stringify(content);
  }
}

/** How far a message has come. */
export class VideoPushMessageStatus {
  /**
   * @param status one of `VideoPushStatuses`
   * @param appliedServers the recorders on which the message has been applied
   */
  constructor(
    readonly status: string = VideoPushStatuses.notSent,
    readonly appliedServers: readonly Server[] = [],
  ) {}
}

function typeOf(content: VideoPushContent): number {
  if (content instanceof View) return VideoPushMessageTypes.liveViews;
  if (content instanceof Tour) return VideoPushMessageTypes.liveTours;
  return content === '' ? VideoPushMessageTypes.invalid : VideoPushMessageTypes.displaySettings;
}

const itemTypes = new Map<unknown, number>([
  [Camera, ViewSlotItemTypes.camera],
  [AudioDevice, ViewSlotItemTypes.audio],
  [RecorderMap, ViewSlotItemTypes.group],
]);

const describeView = ({ layout, items }: View) => ({
  layout,
  items: items.map(({ slotIndex, id, server, type }) => ({
    slot: slotIndex,
    id,
    server,
    type: itemTypes.get(type) ?? ViewSlotItemTypes.none,
  })),
});

const describeTour = ({ name, folder }: Tour, folders: readonly TourFolder[]) => ({
  name,
  folders: folder ? namePath(findById(folders, folder.id), folders) : [],
});

/** The names of the folders from the root down to one. */
function namePath(innermost: TourFolder | undefined, folders: readonly TourFolder[]): string[] {
  const path = new Set<TourFolder>(); // the parents may run in a circle
  for (let folder = innermost; folder && !path.has(folder); ) {
    path.add(folder);
    folder = findById(folders, folder.parentId);
  }
  return [...path].map(({ name }) => name).toReversed();
}
