import type { ItemId } from '../ItemId';
import { mapItemTypes } from './mapItems';

export const groupIconTypes = {
  none: 0,
  factory: 1,
  court: 2,
  house: 3,
  skyscraper: 4,
  station: 5,
  office: 6,
} as const;

/** Groups hold the same kinds of items as maps. */
export const groupItemTypes = mapItemTypes;

/** One item of a group. */
export class GroupItemInfo {
  /** @param serverId the session id of the item's recorder */
  constructor(
    readonly id: ItemId = '',
    readonly serverId = '',
    readonly type: number = groupItemTypes.none,
  ) {}
}

/** A named collection of cameras and other items, kept on a recorder. */
export class Group {
  constructor(
    public id: ItemId = '',
    public name = 'Unnamed',
    public description = '',
    public icon: number = groupIconTypes.none,
    public items: readonly GroupItemInfo[] = [],
  ) {}
}
