import {
  mapItemCaptionPositionTypes,
  mapItemFlagTypes,
  mapItemShapeTypes,
  mapItemTypes,
} from '../head/itemTypes';
import type { ItemId } from '../ItemId';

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
