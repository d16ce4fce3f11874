import type { ItemId } from '../ItemId';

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

/** The caption of a map item. */
export class MapItemCaptionInfo {
  /** @param color as the web service sends it: hexadecimal, without "#" */
  constructor(
    readonly position: number = mapItemCaptionPositionTypes.none,
    readonly color = '#FFFFFF',
  ) {}
}

/** One item on a map. */
export class MapItemInfo {
  /** The flags that are set, each a value of `mapItemFlagTypes`. */
  readonly flags: readonly number[];

  /**
   * @param serverId the session id of the item's recorder
   * @param x in pixels of the map's picture, as is `y`
   * @param flags all flags in one number
   */
  constructor(
    readonly id: ItemId = '',
    readonly serverId = '',
    readonly type: number = mapItemTypes.none,
    readonly shape: number = mapItemShapeTypes.none,
    readonly x = 0,
    readonly y = 0,
    readonly caption: MapItemCaptionInfo | null = null,
    readonly rotation = 0,
    flags = 0,
  ) {
    this.flags = Object.values(mapItemFlagTypes).filter((flag) => flags & flag);
  }
}
