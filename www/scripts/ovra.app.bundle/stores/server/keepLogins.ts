import type * as KZWEB2 from '../../../api-v2';
import type { ToldRecorders } from '../../libs/connection/identity';
import { createDefaultServerUserData } from '../../types/ServerUserData';
import { genServerKey, withoutOwners } from '../../types/StoreUtils';
import type { Entries } from './entries';
import { withoutPassword } from './firstSight';

const noneDoubtful = { missing: [], strangers: [] };

/**
 * Has each log-in go only to the recorder that it was saved for. Where another site may have answered, it waits under the serial number
 * of that recorder, until this is listed again. Whether a recorder is in use goes by its place. The log-in for all recorders goes to
 * no stranger there either, which would look like a new one.
 */
export function keepLogins(
  entries: Entries,
  service: KZWEB2.Service,
  { recorders = [], doubtful: { missing, strangers } = noneDoubtful }: ToldRecorders,
  hasDefaultLogin: boolean,
): Entries {
  const toWaitingKey = (serial: string) => genServerKey(service, `serial ${serial}`);
  const returned = recorders.filter(({ serial }) => toWaitingKey(serial) in entries);
  if (missing.length + strangers.length + returned.length === 0) return entries;
  const kept = { ...entries };
  for (const { id, serial } of missing) {
    const key = genServerKey(service, id);
    const entry = kept[key];
    if (!entry) continue;
    // Only a log-in: in use, the web service would be asked for it, and no recorder is listed there.
    kept[toWaitingKey(serial)] = { ...entry, enabled: false, listedSerial: '' };
    kept[key] = withoutPassword(entry, hasDefaultLogin);
  }
  for (const { id } of strangers) {
    const key = genServerKey(service, id);
    const entry = kept[key] ?? (hasDefaultLogin ? createDefaultServerUserData() : undefined);
    if (entry) kept[key] = withoutPassword(entry, hasDefaultLogin);
  }
  for (const { id, serial } of returned) {
    const key = genServerKey(service, id);
    const own = kept[toWaitingKey(serial)];
    if (own) kept[key] = { ...own, enabled: kept[key]?.enabled ?? false };
  }
  return withoutOwners(kept, ...returned.map(({ serial }) => toWaitingKey(serial)));
}
