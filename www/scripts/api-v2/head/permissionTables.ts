/** Named permissions: one number each across all areas, since a user group holds them in one flat list. */
export const userPermissions = {
  livePermissions: {
    base: 0,
    groups: 1,
    maps: 2,
    views: 3,
    quickReplay: 4,
    ptz: 5,
    twoWayAudio: 6,
    eventMonitor: 7,
    saveImage: 8,
    printImage: 9,
    cameras: 10,
    videoPush: 11,
  },
  searchPermissions: {
    base: 12,
    groups: 13,
    maps: 14,
    views: 15,
    events: 16,
    saveImage: 17,
    printImage: 18,
    burnDisc: 19,
    exportVideo: 20,
    smartSearch: 21,
    cases: 22,
    cameras: 23,
  },
  configPermissions: { userAdmin: 24, viewAdmin: 25, caseAdmin: 26, userViewAdmin: 27 },
  groupPermissions: { groupVideo: 28, groupAudio: 29, groupSerial: 30, groupSoftTrigger: 31 },
} as const;

/** The named value of each flag of the older records, which know only two configuration permissions. */
export const userPermissionsLive = userPermissions.livePermissions;
export const userPermissionsSearch = userPermissions.searchPermissions;
const { userAdmin, viewAdmin } = userPermissions.configPermissions;
export const userPermissionsConfig = { userAdmin, viewAdmin } as const;

type Bits<Area> = { readonly [Key in keyof Area]: number };

/** The named value n of the mask `user` is its bit n. */
const userBits = <Area extends Record<string, number>>(area: Area) =>
  Object.fromEntries(Object.entries(area).map(([key, value]) => [key, 2 ** value])) as Bits<Area>;

/** The bit of each permission within its mask: `user` (live and search), `admin` (configuration) or `group`. */
export const permissionsBitmask = {
  livePermissions: userBits(userPermissions.livePermissions),
  searchPermissions: userBits(userPermissions.searchPermissions),
  configPermissions: { userAdmin: 1, viewAdmin: 2, caseAdmin: 4, userViewAdmin: 8 },
  groupPermissions: { groupVideo: 1, groupAudio: 2, groupSerial: 4, groupSoftTrigger: 8 },
} as const;

/** What a user group is on its recorder; `none` marks a custom group. */
export const accessLevelType = {
  unknown: -1,
  deleteType: 0,
  none: 1,
  powerUser: 2,
  fullAdmin: 3,
  userAdmin: 4,
  liveOnly: 5,
  searchOnly: 6,
  liveAndSearch: 7,
} as const;

export const accountTypes = { local: 0, ldap: 1 } as const;

/** What a user group takes over from users with a lower priority. */
export const groupPriorityTypes = { none: 0, ptz: 1, twoWayAudio: 2, client: 3 } as const;

/** What an outside management system looks after on a recorder, so that it can't be edited there. */
export const serverManagementFeatures = { users: 1 } as const;
