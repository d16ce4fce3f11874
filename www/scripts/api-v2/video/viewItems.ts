import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import type { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';
import type { RecorderMap } from './RecorderMap';

/** The class of the record that a view item's id belongs to; null for items that no panel shows. */
export type ViewItemKind = typeof Camera | typeof AudioDevice | typeof RecorderMap | null;

/** One camera, map or audio device in a panel of a view. */
export class ViewSlotItem {
  /** The id of `serverInstance`: empty for a recorder that wasn't asked for its views, which only `serverId` names. */
  readonly server: string;
  readonly #serverId: string;

  /** @param serverId of a recorder that is known by its id alone */
  constructor(
    readonly id: ItemId = '',
    readonly serverInstance: Server | null = null,
    readonly type: ViewItemKind = null,
    readonly slotIndex = 0,
    readonly digitalPtzType: string | null = null,
    serverId: ItemId = '',
  ) {
    this.server = serverInstance?.id ?? '';
    this.#serverId = this.server || `${serverId}`;
  }

  /** The id of the recorder that the view names, also of one that hasn't been asked for its views. */
  get serverId(): string {
    return this.#serverId;
  }
}

/** The camera of one panel, in the older form of a view. */
export class ViewCameraInfo {
  readonly server: string;

  constructor(
    readonly camera: ItemId = '',
    readonly serverInstance: Server | null = null,
    readonly digitalPtzType: string | null = null,
  ) {
    this.server = serverInstance?.id ?? '';
  }
}

/** The microphone of a view, in the older form. */
export class ViewAudioInputInfo {
  readonly server: string;

  constructor(
    readonly id: ItemId = '',
    readonly serverInstance: Server | null = null,
  ) {
    this.server = serverInstance?.id ?? '';
  }
}
