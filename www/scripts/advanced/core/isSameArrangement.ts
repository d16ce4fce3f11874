import type { ItemId } from '../../api-v2/ItemId';
import { ownId } from './ownId';

type Arrangement = {
  readonly id: ItemId;
  readonly name: string;
  readonly folder?: { readonly id: ItemId } | null;
  readonly items: readonly { readonly serverId: string }[];
};

/**
 * Whether two lists tell of the same view or group. The first system in it may be another one by now. Those that have no system in
 * common are only named alike.
 */
export const isSameArrangement = (one: Arrangement, other: Arrangement): boolean =>
  one.name === other.name &&
  ownId(one.id) === ownId(other.id) &&
  `${one.folder?.id}` === `${other.folder?.id}` &&
  one.items.some(({ serverId }) => serverId && other.items.some((item) => item.serverId === serverId));
