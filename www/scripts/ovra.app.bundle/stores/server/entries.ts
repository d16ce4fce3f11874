import type * as KZWEB2 from '../../../api-v2';
import { createDefaultServerUserData, type ServerUserData } from '../../types/ServerUserData';
import { getServerKey, withoutOwners } from '../../types/StoreUtils';

/** What the user has decided about each recorder, by server key. */
export type Entries = Readonly<Record<string, ServerUserData>>;

/** Earlier versions filed a recorder under its address. */
export const findEntry = (entries: Entries, server: KZWEB2.Server): ServerUserData | undefined =>
  entries[getServerKey(server)] ?? entries[getServerKey(server, true)];

/** Changes the entry of a recorder, which is made when there is none, and moved when it has an old key. */
export function changeEntry(
  entries: Entries,
  server: KZWEB2.Server,
  change: (entry: ServerUserData) => ServerUserData,
): Entries {
  const key = getServerKey(server);
  const entry = change(findEntry(entries, server) ?? createDefaultServerUserData());
  if (entries[key]) return { ...entries, [key]: entry };
  return { ...withoutOwners(entries, getServerKey(server, true)), [key]: entry };
}
