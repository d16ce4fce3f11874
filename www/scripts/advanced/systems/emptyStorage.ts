import { Logger } from '../core/log';
import { CHOICES, isStorageUsable, type LIVE_SCREEN, type LOGOUT, NEWCOMER, type USER } from './localStore';

/**
 * All that this client stores for one user. The last live screen stays for the next one, as the address does. The mobile client may lie
 * at the same origin, and has things of its own there.
 */
const KEYS = [
  CHOICES,
  'tokensStored',
  'leftNavSizeChange',
  'triggerDialogSizeChange',
  'rangeSelectorChanged',
  'sidebarSectionSorted',
  'updatePageDataState',
  'advancedLog',
  NEWCOMER,
] as const;

export type StoredKey = (typeof KEYS)[number] | typeof LIVE_SCREEN | typeof LOGOUT | typeof USER;

/** Removes all of it but the notes of a log-out and of whose log-in it ends: these go once it is made. */
export function emptyStorage(): void {
  if (isStorageUsable()) for (const key of KEYS) localStorage.removeItem(key);
  Logger.reset().catch(() => {}); // without a database, there is no log
}
