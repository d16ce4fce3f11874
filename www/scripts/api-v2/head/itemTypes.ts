/** What a map item stands for; `group` is a link to another map. */
export const mapItemTypes = {
  none: 0,
  camera: 1,
  audio: 2,
  serial: 3,
  group: 4,
  softTrigger: 5,
  inputTrigger: 6,
} as const;

export const mapItemShapeTypes = { none: 0, unknown: 1, balloon: 2, square: 3, pin: 4 } as const;

/** On which side of its item a caption stands; `none` hides it. */
export const mapItemCaptionPositionTypes = { none: 0, right: 1, left: 2, top: 3, bottom: 4 } as const;

/** The bits of a map item's flags. */
export const mapItemFlagTypes = { autocontext: 1, mirror: 2, outputHint: 4 } as const;

/** Groups hold the same kinds of items as maps. */
export const groupItemTypes = mapItemTypes;

export const groupIconTypes = {
  none: 0,
  factory: 1,
  court: 2,
  house: 3,
  skyscraper: 4,
  station: 5,
  office: 6,
} as const;

/** Kinds of view items as the web service sends them; `group` is a map. */
export const ViewSlotItemTypes = {
  none: 0,
  camera: 1,
  audio: 2,
  serial: 3,
  group: 4,
  softTrigger: 5,
  ioTrigger: 6,
  timeTrigger: 7,
} as const;

export const bookmarkItemTypes = { camera: 0, audio: 1, serial: 2, event: 3 } as const;
