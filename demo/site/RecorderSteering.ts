import type { Id } from '../Id';

/** What tests take from users; `saveImage` holds for live and for recorded pictures. */
export type SingleRight =
  'eventMonitor' | 'listCameras' | 'ptz' | 'saveImage' | 'search' | 'talk' | 'videoPush' | 'watch';

/**
 * What a client has changed on a recorder, and when, in milliseconds since 1970. A user or group is named as it was before,
 * a new one as it is now. `fields` holds only what is different since, with passwords in the clear; a user's `group` is the
 * GUID of a custom one, which outlives its name.
 */
export type Change = {
  recorder: number;
  kind: 'system' | 'device' | 'camera' | 'user' | 'group';
  id: string;
  done: 'added' | 'changed' | 'deleted';
  fields: Readonly<Record<string, unknown>>;
  time: number;
};

/** Recorders as a whole, with their users. */
export type RecorderSteering = {
  /** Moves a recorder into another time zone. Clients hear of it with the next list of cameras. */
  setOffset(recorder: Id, minutesEastOfGreenwich: number): void;
  /** Gives a recorder so many more users, "Account 1" and so on, who are all operators. */
  addAccounts(recorder: Id, count: number): void;
  /** Has a management system look after a recorder's users. Clients hear of it with the next list of recorders. */
  manageUsers(recorder: Id, isManaged: boolean): void;
  /**
   * Takes rights from everyone on a recorder, also from those who come without a log-in. Clients hear of it with the next
   * list of recorders or the next log-in.
   */
  takeRights(recorder: Id, ...rights: SingleRight[]): void;
  /** Whether a recorder still lists itself as it was before a change. */
  isStoring(recorder: Id): boolean;
  /**
   * Every change that clients have made to systems, devices, cameras, users and groups, oldest first. What was sent as it
   * was is no change.
   */
  changes(): Change[];
};
