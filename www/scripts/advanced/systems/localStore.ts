/** Local storage, which the user may have forbidden, and which may be full. */
import { logoutNoteOf, nameNoteOf } from '../../api-v2/head/loginNotes';
import type { StoredKey } from './emptyStorage';

/** A log-out from the web service that is yet to be made. */
export const LOGOUT = logoutNoteOf(location.pathname);
/** Who has logged in to the web service since the client has last looked. */
export const NEWCOMER = nameNoteOf(location.pathname);
/** Whose log-ins to systems are kept. */
export const USER = `user of ${NEWCOMER}` as const;

/** What the user has chosen for the systems. */
export const CHOICES = 'updateLocalStorage';
/** The last live screen, as an address has it. */
export const LIVE_SCREEN = 'liveScreen';

export function isStorageUsable(): boolean {
  try {
    return Boolean(localStorage);
  } catch {
    return false; // already touching it fails where it is forbidden
  }
}

/** That of the browser, which all visits share, or else that of the window. */
type Place = 'localStorage' | 'sessionStorage';

/** The list under a key. One that is missing or damaged is empty. */
export function readList(key: StoredKey, place: Place = 'localStorage'): readonly unknown[] {
  try {
    const value: unknown = JSON.parse(window[place].getItem(key) ?? '[]');
    return Array.isArray(value) ? value : [];
  } catch {
    return [];
  }
}

/** @returns whether it has been stored */
export function writeList(key: StoredKey, list: readonly unknown[], place: Place = 'localStorage'): boolean {
  try {
    window[place].setItem(key, JSON.stringify(list));
    return true;
  } catch {
    return false;
  }
}
