import type { Trigger } from '../events/Trigger';
import { serverStatus, triggerState } from '../head/states';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import type { Camera } from '../video/Camera';
import type { RecorderMap } from '../video/RecorderMap';

// An item has no `instance` when the recorder reports something that wasn't asked for.

/** What a recorder reports about one camera. */
export class StatusCameraItem {
  /** @param loss whether the camera delivers no video */
  constructor(
    readonly instance?: Camera,
    public motion = false,
    public loss = false,
  ) {}
}

/** What a recorder reports about one soft trigger. */
export class StatusTriggerItem {
  triggerState: number;

  constructor(
    readonly instance?: Trigger,
    state: number = triggerState.unknown,
  ) {
    this.triggerState = state;
  }
}

/** What a recorder reports about the cameras of one map: a flag is set when it is for any of them. */
export class StatusMapItem {
  constructor(
    readonly instance?: RecorderMap,
    public motion = false,
    public loss = false,
  ) {}
}

/** What a recorder reports about the items it was asked for. */
export class Status {
  constructor(
    readonly server?: Server,
    readonly cameras: readonly StatusCameraItem[] = [],
    readonly triggers: readonly StatusTriggerItem[] = [],
    readonly maps: readonly StatusMapItem[] = [],
  ) {}
}

/** One recorder's summary: the ids of the cameras and soft triggers that stand out, and its state as a whole. */
export class ServerStatus {
  readonly serverStatus: number;

  /** @param server absent when the web service reports a recorder that wasn't asked for */
  constructor(
    readonly server?: Server,
    readonly lossCameras: readonly ItemId[] = [],
    readonly motionCameras: readonly ItemId[] = [],
    readonly alarmTriggers: readonly ItemId[] = [],
    status: number = serverStatus.normal,
  ) {
    this.serverStatus = status;
  }
}
