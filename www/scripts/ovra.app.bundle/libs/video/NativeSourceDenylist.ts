import type * as KZWEB2 from '../../../api-v2';
import { getCameraKey, getServerKey } from '../../types/StoreUtils';

/** By camera key. */
const denied = new Set<string>();

/** The cameras whose video the device has failed to play as the recorder keeps it: they are shown another way. */
export const NativeSourceDenylist = {
  add(camera: KZWEB2.Camera): void {
    denied.add(getCameraKey(camera));
  },

  has(camera: KZWEB2.Camera): boolean {
    return denied.has(getCameraKey(camera));
  },

  /** Gives the cameras of a recorder another chance. */
  clean(server: KZWEB2.Server): void {
    for (const key of denied) if (key.startsWith(getServerKey(server))) denied.delete(key);
  },
};
