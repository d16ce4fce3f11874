import { groupIconTypes, groupItemTypes } from '../head/itemTypes';
import type { ItemId } from '../ItemId';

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
