import { accessLevelType } from '../head/permissionTables';

type Flags = readonly (boolean | undefined)[];

/** Sets the fields of a record in their order. Who may not use the area at all may do nothing in it. */
function setFlags(record: LiveUserPermissions | SearchUserPermissions, flags: Flags): void {
  if (flags[0] === false) return;
  const given = Object.keys(record)
    .map((name, index) => [name, flags[index]] as const)
    .filter(([, flag]) => flag !== undefined);
  Object.assign(record, Object.fromEntries(given));
}

/** What a user may do with live video. */
export class LiveUserPermissions {
  base = false;
  groups = false;
  maps = false;
  views = false;
  quickReplay = false;
  ptz = false;
  twoWayAudio = false;
  eventMonitor = false;
  saveImage = false;
  printImage = false;
  cameras = false;
  videoPush = false;

  /** @param flags the fields in their order; with `base` false the others stay false too */
  constructor(...flags: Flags) {
    setFlags(this, flags);
  }
}

/** What a user may do with recordings. */
export class SearchUserPermissions {
  base = false;
  groups = false;
  maps = false;
  views = false;
  events = false;
  saveImage = false;
  printImage = false;
  burnDisc = false;
  exportVideo = false;
  smartSearch = false;
  cases = false;
  cameras = false;

  /** @param flags the fields in their order; with `base` false the others stay false too */
  constructor(...flags: Flags) {
    setFlags(this, flags);
  }
}

/** What a user may administer. */
export class ConfigUserPermissions {
  constructor(
    public userAdmin = false,
    public viewAdmin = false,
  ) {}
}

/** What a user may do, in flags for each area. An area that the recorder did not report is absent. */
export class UserPermissions {
  constructor(
    public livePermissions?: LiveUserPermissions,
    public searchPermissions?: SearchUserPermissions,
    public configPermissions?: ConfigUserPermissions,
    public accessLevel: number = accessLevelType.unknown,
  ) {}
}
