/**
 * What a user may see and do, in four areas. No two flags have the same number, so that a list can hold flags of
 * all areas. The numbers are stored: never change them.
 */
export const Permission = {
  live: {
    /** Live video at all. */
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
  search: {
    /** Recordings at all. */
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
  config: {
    /** The names and passwords of other users. */
    userAdmin: 24,
    viewAdmin: 25,
    caseAdmin: 26,
    userViewAdmin: 27,
  },
  /** Everything of its kind that the recorder has. Users who may use single items lack the flag. */
  group: {
    video: 28,
    audio: 29,
    serial: 30,
    softTrigger: 31,
  },
} as const;

type Areas = typeof Permission;
export type PermissionFlag = { [Area in keyof Areas]: Areas[Area][keyof Areas[Area]] }[keyof Areas];

/** The flags of one area, or of all of them when none is named. */
export function flagsOf(...areas: readonly (keyof Areas)[]): readonly PermissionFlag[] {
  const chosen = areas.length > 0 ? areas.map((area) => Permission[area]) : Object.values(Permission);
  return chosen.flatMap((area) => Object.values(area));
}

export const FULL_PERMISSIONS_COUNT = flagsOf().length;
