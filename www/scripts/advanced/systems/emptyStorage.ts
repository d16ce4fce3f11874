import { Logger } from '../core/log';
import { CHOICES, isStorageUsable, type LOGOUT, NEWCOMER, type USER } from './localStore';

/** All that this client stores. The mobile client may lie at the same origin, and has things of its own there. */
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

export type StoredKey = (typeof KEYS)[number] | typeof LOGOUT | typeof USER;

/** Removes all of it but the notes of a log-out and of whose log-in it ends: these go once it is made. */
export function emptyStorage(): void {
  if (isStorageUsable()) for (const key of KEYS) localStorage.removeItem(key);
  Logger.reset().catch(() => {}); // without a database, there is no log
}
