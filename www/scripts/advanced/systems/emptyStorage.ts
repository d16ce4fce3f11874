import { CHOICES, isStorageUsable, type LOGOUT, NEWCOMER, USER } from './localStore';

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
  USER,
] as const;

export type StoredKey = (typeof KEYS)[number] | typeof LOGOUT;

/** Removes all of it but the note of a log-out, which has its own end. */
export function emptyStorage(): void {
  if (isStorageUsable()) for (const key of KEYS) localStorage.removeItem(key);
}
