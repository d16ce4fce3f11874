/** Local storage, which the user may have forbidden, and which may be full. */

export function isStorageUsable(): boolean {
  try {
    return Boolean(localStorage);
  } catch {
    return false; // already touching it fails where it is forbidden
  }
}

export function emptyStorage(): void {
  if (isStorageUsable()) localStorage.clear();
}

/** The list under a key. One that is missing or damaged is empty. */
export function readList(key: string): readonly unknown[] {
  try {
    const value: unknown = JSON.parse(localStorage.getItem(key) ?? '[]');
    return Array.isArray(value) ? value : [];
  } catch {
    return [];
  }
}

/** @returns whether it has been stored */
export function writeList(key: string, list: readonly unknown[]): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(list));
    return true;
  } catch {
    return false;
  }
}
