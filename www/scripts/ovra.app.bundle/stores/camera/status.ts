import type * as KZWEB2 from '../../../api-v2';
import { getCameraKey, getServerKey, withoutOwners } from '../../types/StoreUtils';

/** By camera key. */
export type StatusByCamera = Readonly<Record<string, KZWEB2.StatusCameraItem>>;

/**
 * Takes over what a recorder reports, in place of all that it has reported before. An item that tells nothing new
 * stays the record that it is, and so does the whole when no item does.
 */
export function withStatus(
  known: StatusByCamera,
  server: KZWEB2.Server,
  { cameras }: KZWEB2.Status,
): StatusByCamera {
  const reported = cameras.flatMap((item) => {
    if (!item.instance) return [];
    const key = getCameraKey(item.instance);
    const before = known[key];
    return [[key, before && isSame(before, item) ? before : item] as const];
  });
  const next = { ...withoutOwners(known, getServerKey(server)), ...Object.fromEntries(reported) };
  const keys = Object.keys(next);
  const isUnchanged =
    keys.length === Object.keys(known).length && keys.every((key) => next[key] === known[key]);
  return isUnchanged ? known : next;
}

const isSame = (one: KZWEB2.StatusCameraItem, other: KZWEB2.StatusCameraItem) =>
  one.motion === other.motion && one.loss === other.loss;
